/** The app's own files by name, which no other app sees. Every operation may fail, as on a phone whose disk is full. */
export interface FileStore {
  /** Null when there is no such file. */
  read(name: string): Promise<Uint8Array | null>;
  write(name: string, bytes: Uint8Array): Promise<void>;
  /** A file that is gone already is no failure. */
  remove(name: string): Promise<void>;
  names(): Promise<string[]>;
}
