import type { FilePart } from './files.types';

/** Adds a file to a multipart form. The phone reads it from its address when the form is sent. */
export async function appendFile(form: FormData, field: string, file: FilePart): Promise<void> {
  form.append(field, file as unknown as string);
}
