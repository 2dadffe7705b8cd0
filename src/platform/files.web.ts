import type { FilePart } from './files.types';

export async function appendFile(form: FormData, field: string, file: FilePart): Promise<void> {
  const data = await (await fetch(file.uri)).blob();
  form.append(field, new File([data], file.name, { type: file.type }));
}
