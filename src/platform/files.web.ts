import type { FilePart } from './files.types';
import { phoneSide } from './phone.web';

export async function appendFile(form: FormData, field: string, file: FilePart): Promise<void> {
  const data = await (await fetch(file.uri)).blob();
  form.append(field, new File([data], file.name, { type: file.type }));
}

/** A page's files have no other name than their address. */
export const fileUri = (path: string): string => path;

/** A page's files are addresses of memory; without its address the memory is free. */
export function deleteFile(uri: string): void {
  phoneSide.record('Files', 'delete', [uri]);
  URL.revokeObjectURL(uri);
}
