import type { ReactNode } from 'react';
import { ScrollView, Text } from 'react-native';
import { FOOTER_GAP, ScreenContainer, ScreenHeader } from '#/ui/frame';
import { themedStyles, typography } from '#/ui/theme';
import { RowCard } from './RowCard';

interface Props {
  title: string;
  subtitle?: string;
  onBack: () => void;
  children: ReactNode;
}

/** A titled page with one list of `SettingsRow`s. */
export function SettingsListScreen({ title, subtitle, onBack, children }: Props) {
  const styles = useStyles();
  return (
    <ScreenContainer edges={['top']} homeBar style={styles.page}>
      <ScreenHeader title={title} onBack={onBack} />
      <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.list}>
        {!!subtitle && <Text style={styles.subtitle}>{subtitle}</Text>}
        <RowCard>{children}</RowCard>
      </ScrollView>
    </ScreenContainer>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { paddingHorizontal: 0 },
  list: { paddingHorizontal: 16, paddingTop: 20, paddingBottom: FOOTER_GAP },
  subtitle: { ...typography.caption, lineHeight: 18, marginBottom: 20, color: theme.textMuted },
}));
