import type { FilePart } from './files.types';
import { phoneFile } from './phoneFiles';

/** Adds a file to a multipart form. The phone reads it from its address when the form is sent. */
export async function appendFile(form: FormData, field: string, file: FilePart): Promise<void> {
  form.append(field, file as unknown as string);
}

/** The address of a file that a library names by its path. */
export const fileUri = (path: string): string => (path.startsWith('file://') ? path : `file://${path}`);

/** Takes a file off the phone. It never fails: one that is gone already is gone. */
export function deleteFile(uri: string): void {
  try {
    phoneFile(uri).delete();
  } catch {
    // Nothing there to delete.
  }
}
