import { Buffer } from 'node:buffer';

// What the phone's form of the app is measured on here. The native cryptography has Node's own interface, and Node's
// own cryptography takes its place; the stores are never opened.
export * from 'node:crypto';
export { Buffer };

export const stringToBuffer = (text: string, encoding: BufferEncoding) =>
  new Uint8Array(Buffer.from(text, encoding)).buffer;
export const bufferToString = (bytes: ArrayBuffer, encoding: BufferEncoding, start: number, end: number) =>
  Buffer.from(bytes).toString(encoding, start, end);

export const createMMKV = () => ({});
export const deleteMMKV = () => false;
export const existsMMKV = () => false;
export const authenticateAsync = async () => ({ success: false });
export const [Directory, File, Paths] = [class {}, class {}, {}];

export const AppState = { currentState: 'active', addEventListener: () => ({ remove: () => {} }) };
