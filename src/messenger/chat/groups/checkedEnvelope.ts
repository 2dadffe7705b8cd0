import { isKeyText } from '../../core/crypto/derive';
import type { Envelope } from '../../core/envelope';
import { isText, tidy } from '../../core/fields';

export type GroupEnvelope = Extract<Envelope, { k: 'gsk' | 'g' | 'gm' }>;

/** In characters. No id, nonce or signature that this messenger makes is longer. */
const LONGEST_NAME_CHARS = 200;

const isName = (value: unknown): value is string => isText(value) && value.length <= LONGEST_NAME_CHARS;
export const isId = (value: unknown): value is string => isName(value) && value !== '';
const isCount = (value: unknown): value is number => Number.isSafeInteger(value) && Number(value) >= 0;

/**
 * The envelope with the fields that are known. Undefined when one of them cannot be right. Strangers write here, too:
 * keys, texts and invitations are stored before anything is known of their group.
 */
export function checkGroupEnvelope(envelope: GroupEnvelope): GroupEnvelope | undefined {
  switch (envelope.k) {
    case 'gsk': {
      const { g, from, d } = envelope;
      const { keyId, chainKey, n, signPub } = d;
      const isSound = [g, from, keyId].every(isId) && isKeyText(chainKey) && isKeyText(signPub) && isCount(n);
      return isSound ? { k: 'gsk', g, from, d: { keyId, chainKey, n, signPub } } : undefined;
    }
    case 'g': {
      const { g, from, kid, n, nonce, ct, sig } = envelope.e;
      const isSound = [g, from, kid].every(isId) && isCount(n) && [nonce, sig].every(isName) && isText(ct);
      return isSound ? { k: 'g', e: { g, from, kid, n, nonce, ct, sig } } : undefined;
    }
    case 'gm': {
      const { id, owner, members, epoch, kind, subject, createdAt } = envelope.u;
      const isSound = [id, owner, ...members].every(isId) && Number.isSafeInteger(epoch) && isName(subject ?? '');
      const made = { createdAt: isCount(createdAt) ? createdAt : 0 };
      return isSound ? { k: 'gm', u: tidy({ id, owner, members, epoch, kind, subject, ...made }) } : undefined;
    }
  }
}
