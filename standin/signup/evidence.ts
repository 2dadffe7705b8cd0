import { randomUUID } from 'node:crypto';
import { type Call, type Routes, refuse } from '../http.ts';

type Kind = 'id_document' | 'liveness';

/** The identity uploads. Only their references are kept, never the pictures. */
export class Evidence {
  private kinds = new Map<unknown, Kind>();

  reset() {
    this.kinds.clear();
  }

  /** The reference, when it is that of such an upload or the one on record, sent again because only the other was redone. */
  require(reference: unknown, kind: Kind, onRecord?: string): string {
    const known = this.kinds.get(reference) === kind || (onRecord !== undefined && reference === onRecord);
    return known ? (reference as string) : refuse(400, 'ID_REQUIRED', 'Your identity evidence is missing.');
  }

  routes(): Routes {
    return {
      'POST /auth/id-document': (call) => this.take(call, 'id_document', 'photoId', 'image/'),
      'POST /auth/liveness': (call) => {
        const challenge = call.parts.find(({ name }) => name === 'challenge')?.data.toString();
        if (!challenge || !isJson(challenge)) refuse(400, 'VALIDATION_ERROR', 'The challenge is missing.');
        return this.take(call, 'liveness', 'liveness', 'video/');
      },
    };
  }

  private take(call: Call, kind: Kind, partName: string, type: string) {
    const file = call.parts.find(({ name, fileName }) => name === partName && fileName !== undefined);
    if (!file?.data.length || !file.type?.startsWith(type))
      return refuse(400, 'FILE_INVALID', 'The file did not arrive whole.');
    const evidenceRef = randomUUID();
    this.kinds.set(evidenceRef, kind);
    return { evidenceRef };
  }
}

function isJson(text: string) {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
}
