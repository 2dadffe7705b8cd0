import type { ReactNode } from 'react';
import { ScrollView, Text } from 'react-native';
import { FOOTER_GAP, ScreenContainer, ScreenHeader } from '#/ui/frame';
import { spacing, themedStyles, typography } from '#/ui/theme';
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
  list: { paddingHorizontal: spacing.lg, paddingTop: spacing.md, paddingBottom: FOOTER_GAP },
  subtitle: { ...typography.body, lineHeight: 22, marginBottom: spacing.md, color: theme.textSecondary },
}));
