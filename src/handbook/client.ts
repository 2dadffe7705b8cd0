import { apiRequest } from '#/api/client';
import type { CodeDocument, CodeManifest } from './documents';

/** Every document in the order in which it is shown, without the sections' bodies. */
export const fetchManifest = (token: string | null) => apiRequest<CodeManifest>('/the-code', { token });

export const fetchDocument = (token: string | null, id: string) =>
  apiRequest<{ document: CodeDocument }>(`/the-code/${encodeURIComponent(id)}`, { token, idempotent: true });
