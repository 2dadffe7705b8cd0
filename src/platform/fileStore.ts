import { Directory, File, Paths } from 'expo-file-system';
import type { FileStore } from './fileStore.types';

// What the library can do on a phone; its types for the browser lack it.
interface PhoneFile {
  exists: boolean;
  bytes(): Promise<Uint8Array>;
  write(bytes: Uint8Array): void;
  delete(): void;
}
interface PhoneFolder {
  exists: boolean;
  create(options: { intermediates: boolean; idempotent: boolean }): void;
  list(): { name: string }[];
}

const folder = () => new Directory(Paths.document, 'messenger');
const phoneFolder = () => folder() as unknown as PhoneFolder;
const fileNamed = (name: string) => new File(folder(), name) as unknown as PhoneFile;

export const fileStore: FileStore = {
  async read(name) {
    const file = fileNamed(name);
    return file.exists ? file.bytes() : null;
  },
  async write(name, bytes) {
    phoneFolder().create({ intermediates: true, idempotent: true });
    fileNamed(name).write(bytes);
  },
  async remove(name) {
    const file = fileNamed(name);
    if (file.exists) file.delete();
  },
  async names() {
    const files = phoneFolder();
    return files.exists ? files.list().map(({ name }) => name) : [];
  },
};
