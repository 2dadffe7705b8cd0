import { Buffer } from 'node:buffer';
import crypto from 'node:crypto';

// What the phone's form of the app is measured on here. The native cryptography has Node's own interface, and Node's
// own cryptography takes its place; the stores are never opened.
export default {
  ...crypto,
  Buffer,
  stringToBuffer: (text: string, encoding: BufferEncoding) => new Uint8Array(Buffer.from(text, encoding)).buffer,
  bufferToString: (bytes: ArrayBuffer, encoding: BufferEncoding, start: number, end: number) =>
    Buffer.from(bytes).toString(encoding, start, end),
};

export const createMMKV = () => ({});
export const deleteMMKV = () => false;
export const existsMMKV = () => false;
export const authenticateAsync = async () => ({ success: false });
export const [Directory, File, Paths] = [class {}, class {}, {}];

export const AppState = { currentState: 'active', addEventListener: () => ({ remove: () => {} }) };
