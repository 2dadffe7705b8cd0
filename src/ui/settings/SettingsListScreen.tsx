import type { ReactNode } from 'react';
import { ScrollView, Text } from 'react-native';
import { FOOTER_GAP, ScreenContainer, ScreenHeader } from '#/ui/frame';
import { themedStyles } from '#/ui/theme';

interface Props {
  title: string;
  subtitle?: string;
  onBack: () => void;
  children: ReactNode;
}

/** A titled page of `SettingsRow`s. */
export function SettingsListScreen({ title, subtitle, onBack, children }: Props) {
  const styles = useStyles();
  return (
    <ScreenContainer edges={['top']} homeBar style={styles.page}>
      <ScreenHeader title={title} onBack={onBack} />
      <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.list}>
        {!!subtitle && <Text style={styles.subtitle}>{subtitle}</Text>}
        {children}
      </ScrollView>
    </ScreenContainer>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { paddingHorizontal: 0 },
  list: { paddingHorizontal: 16, paddingTop: 20, paddingBottom: FOOTER_GAP },
  subtitle: { fontSize: 12, lineHeight: 18, marginBottom: 20, color: theme.textMuted },
}));
