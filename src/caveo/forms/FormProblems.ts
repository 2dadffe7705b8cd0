import { createContext } from 'react';
import type { View } from 'react-native';
import type { FieldName } from './rules';

export type ProblemTexts = Partial<Record<FieldName, string>>;

interface Value {
  problems: ProblemTexts;
  /** The field that the form leads back to: a new record each time it could not be sent. */
  first: { field: FieldName } | null;
  scrollTo(field: View): void;
}

/** What is wrong with a form, for its fields. */
export const FormProblems = createContext<Value>({ problems: {}, first: null, scrollTo() {} });
