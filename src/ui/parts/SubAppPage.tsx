import type { ReactNode } from 'react';
import { ScreenContainer, ScreenHeader } from '#/ui/frame';
import { useHasKeyboard } from '#/ui/useHasKeyboard';
import { AboveKeyboard } from './AboveKeyboard';

type HeaderProps = Parameters<typeof ScreenHeader>[0];

interface Props extends HeaderProps {
  /** The sub-app's bottom bar; pages further in have none. It leaves its room to what is typed in. */
  bar?: ReactNode;
  children: ReactNode;
}

/** The frame of a sub-app's pages. Their content reaches from edge to edge. */
export function SubAppPage({ bar, children, ...header }: Props) {
  const hasKeyboard = useHasKeyboard();
  return (
    <ScreenContainer edges={bar ? ['top'] : ['top', 'bottom']} style={{ paddingHorizontal: 0 }}>
      <ScreenHeader {...header} />
      <AboveKeyboard>{children}</AboveKeyboard>
      {!hasKeyboard && bar}
    </ScreenContainer>
  );
}
