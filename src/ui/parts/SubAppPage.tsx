import type { ReactNode } from 'react';
import { KeyboardAvoidingView } from 'react-native';
import { ScreenContainer, ScreenHeader } from '#/ui/frame';

type HeaderProps = Parameters<typeof ScreenHeader>[0];

interface Props extends HeaderProps {
  /** The sub-app's bottom bar; pages further in have none. */
  bar?: ReactNode;
  children: ReactNode;
}

/** The frame of a sub-app's pages. Their content reaches from edge to edge. */
export const SubAppPage = ({ bar, children, ...header }: Props) => (
  <ScreenContainer edges={bar ? ['top'] : ['top', 'bottom']} style={{ paddingHorizontal: 0 }}>
    <ScreenHeader {...header} />
    <KeyboardAvoidingView behavior="padding" style={{ flex: 1 }}>
      {children}
    </KeyboardAvoidingView>
    {bar}
  </ScreenContainer>
);
