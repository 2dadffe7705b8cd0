import { Directory, File, Paths } from 'expo-file-system';

// What the library's files and folders can do on a phone. Its types for the browser lack it, so they are named here.

export interface OpenFile {
  /** Where the next bytes are read or written. */
  offset: number | null;
  size: number | null;
  readBytes(length: number): Uint8Array;
  writeBytes(bytes: Uint8Array): void;
  close(): void;
}

interface PhoneFile {
  uri: string;
  name: string;
  exists: boolean;
  /** In bytes. */
  size: number;
  base64(): Promise<string>;
  bytes(): Promise<Uint8Array>;
  write(content: string | Uint8Array, options?: { encoding?: 'utf8' | 'base64' }): void;
  delete(): void;
  open(): OpenFile;
  upload(
    url: string,
    options: { httpMethod: 'POST'; headers: Record<string, string> },
  ): Promise<{ status: number; body: string }>;
}

interface PhoneFolder {
  name: string;
  exists: boolean;
  create(options: { intermediates: boolean; idempotent: boolean }): void;
  createFile(name: string, mimeType: string): PhoneFile;
  list(): (PhoneFile | PhoneFolder)[];
  delete(): void;
}

type Path = [start: string | PhoneFolder, ...rest: string[]];

export const phoneFile = (...path: Path): PhoneFile => new File(...(path as [string])) as unknown as PhoneFile;
export const phoneFolder = (...path: Path): PhoneFolder =>
  new Directory(...(path as [string])) as unknown as PhoneFolder;

/** For files of the moment. Each kind has its row in `CACHE` of `kept.ts`, and goes at the next start. */
export const cacheFolder = (): PhoneFolder => Paths.cache as unknown as PhoneFolder;

/** For files that stay. */
export const documentFolder = (): PhoneFolder => Paths.document as unknown as PhoneFolder;

/** Lets the user choose a folder of the phone's. Fails when she chooses none. */
export const pickFolder = async (): Promise<PhoneFolder> =>
  (await Directory.pickDirectoryAsync()) as unknown as PhoneFolder;
