import { createContext } from 'react';
import type { View } from 'react-native';
import type { FieldName } from './rules';

export type ProblemTexts = Partial<Record<FieldName, string>>;

interface Value {
  problems: ProblemTexts;
  /** The field that the form leads back to: a new record each time it could not be sent. */
  first: { field: FieldName } | null;
  scrollTo(field: View): void;
  /** It is being sent: what was added now would be lost. */
  isLocked: boolean;
}

/** What the fields of a form need to know of it: above all, what is wrong with them. */
export const FormProblems = createContext<Value>({ problems: {}, first: null, scrollTo() {}, isLocked: false });
