import { createStore } from '#/base/store';
import { isSameSubject, type Subject } from './subjects';

interface FiledFlag {
  subject: Subject;
  at: number;
}

/** The member's own flags since the app started: a search that was answered before one of them is out of date. */
export const filedFlags = createStore<readonly FiledFlag[]>([]);

export const noteFiledFlag = ({ type, value }: Subject): void =>
  filedFlags.set([...filedFlags.get(), { subject: { type, value }, at: Date.now() }]);

export const isFlaggedSince = (flags: readonly FiledFlag[], about: Subject, since: number): boolean =>
  flags.some(({ subject, at }) => at >= since && isSameSubject(subject, about));
