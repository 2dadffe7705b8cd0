import type { TextInputProps } from 'react-native';

/** The keyboard neither corrects nor learns what is typed: names, addresses and numbers of clients. */
export const unlearned = {
  autoCorrect: false,
  spellCheck: false,
  autoComplete: 'off',
} as const satisfies TextInputProps;
