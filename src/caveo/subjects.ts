import { onSessionLeft } from '#/api/sessionLeft';
import { createStore } from '#/base/store';
import { enteredNumber, withoutInvisibleMarks } from '#/ui/phoneNumbers';
import { normaliseGB, withoutCallerIdPrefix } from './lookup/numbers';
import type { IdentifierType } from './vocabulary';

/** Whom a search or a flag is about. */
export interface Subject {
  type: string;
  value: string;
}

const READERS: Record<IdentifierType, (text: string) => string> = {
  phone: (text) => withoutCallerIdPrefix(enteredNumber(text)),
  // Also what stands around it in a letter's head or in the middle of a sentence, and the subject that a link may carry.
  email: (text) =>
    text
      .replace(/^mailto:/i, '')
      .replace(/(@[^?]*)\?.*$/, '$1')
      .replace(/^[\s<("']+|[\s>)"'.,;:!]+$/g, ''),
  // The address of a profile page ends in the name, with or without a slash or what a shared link carries behind it.
  username: (text) =>
    /^http/i.test(text)
      ? text
          .replace(/[?#].*$/, '')
          .replace(/\/+$/, '')
          .replace(/^.*\//, '')
      : text,
};

/**
 * What is searched and filed of a typed or pasted text. A number goes as it was typed, since the back end brings every
 * way of writing it into one form. All else is compared letter by letter: with a mark that nobody sees, or the address
 * around a name, a flagged client reads "Not on Caveo".
 */
export const identifierIn = (type: IdentifierType, typed: string): string =>
  READERS[type](withoutInvisibleMarks(typed).trim()).trim();

const isKnownType = (type: string): type is IdentifierType => Object.hasOwn(READERS, type);

function keyOf({ type, value }: Subject) {
  const text = isKnownType(type) ? identifierIn(type, value) : value;
  if (type === 'phone') return `${type} ${(normaliseGB(text)?.e164 ?? text).replace(/\D/g, '')}`;
  return `${type} ${text.toLowerCase()}`;
}

/** Whether both are the same client, however his number was typed. */
export const isSameSubject = (one: Subject, other: Subject): boolean => keyOf(one) === keyOf(other);

/** Whom the last flag that was filed on this phone is about. */
export const lastFlagged = createStore<Subject | null>(null);

onSessionLeft(() => lastFlagged.set(null));
