import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { KeyboardAvoidingView } from 'react-native';
import { BottomNav, ScreenContainer, ScreenHeader } from '#/ui/kit';

type HeaderProps = Parameters<typeof ScreenHeader>[0];

interface Props extends HeaderProps {
  /** The tab that this page is; pages further in have no bar. */
  tab?: string;
  children: ReactNode;
}

/** The frame of every Caveo page. Its content reaches from edge to edge. */
export function CaveoPage({ tab, children, ...header }: Props) {
  const navigation = useNavigation();
  return (
    <ScreenContainer edges={tab ? ['top'] : ['top', 'bottom']} style={{ paddingHorizontal: 0 }}>
      <ScreenHeader {...header} />
      <KeyboardAvoidingView behavior="padding" style={{ flex: 1 }}>
        {children}
      </KeyboardAvoidingView>
      {tab && <BottomNav active={tab} navigation={navigation as Parameters<typeof BottomNav>[0]['navigation']} />}
    </ScreenContainer>
  );
}
