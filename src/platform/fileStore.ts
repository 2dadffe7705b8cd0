import type { FileStore } from './fileStore.types';
import { documentFolder, phoneFile, phoneFolder } from './phoneFiles';

const folder = () => phoneFolder(documentFolder(), 'messenger');

export const fileStore: FileStore = {
  async read(name) {
    const file = phoneFile(folder(), name);
    return file.exists ? file.bytes() : null;
  },
  async write(name, bytes) {
    folder().create({ intermediates: true, idempotent: true });
    phoneFile(folder(), name).write(bytes);
  },
  async remove(name) {
    const file = phoneFile(folder(), name);
    if (file.exists) file.delete();
  },
  async names() {
    const files = folder();
    return files.exists ? files.list().map(({ name }) => name) : [];
  },
};
