import { createContext } from 'react';
import type { View } from 'react-native';
import type { FieldName } from './rules';

/** What is wrong with a field: a new record each time that the form could not be sent for it. */
export interface FieldProblem {
  field: FieldName;
  text: string;
}

interface Value {
  problem: FieldProblem | null;
  scrollTo(field: View): void;
  /** It is being sent: what was added now would be lost. */
  isLocked: boolean;
}

/** What the fields of a form need to know of it. */
export const FormState = createContext<Value>({ problem: null, scrollTo() {}, isLocked: false });
