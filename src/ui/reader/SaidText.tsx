import type { TextProps } from 'react-native';
import { BalancedText } from '#/platform/balancedText';
import { useSaid } from './useSaid';

type Words = string | null | undefined | false;

interface Props extends TextProps {
  children: Words | Words[];
  /** What is said in place of the whole text. */
  says?: Words;
}

/** A text that the app also says when it appears and when it changes: an error, a result, the state of something. */
export function SaidText({ children, says, ...text }: Props) {
  useSaid(says ?? [children].flat().filter(Boolean).join(''));
  return <BalancedText {...text}>{children}</BalancedText>;
}
