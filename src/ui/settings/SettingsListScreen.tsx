import { Children, type ReactNode } from 'react';
import { ScrollView, Text } from 'react-native';
import { FOOTER_GAP, ScreenContainer, ScreenHeader } from '#/ui/frame';
import { spacing, themedStyles, typography } from '#/ui/theme';
import { RowCard } from './RowCard';
import { HasQuietLabels } from './SettingsRow';

interface Props {
  title: string;
  subtitle?: string;
  onBack: () => void;
  children: ReactNode;
}

/** A titled page of `SettingsRow`s, each on a card of its own. */
export function SettingsListScreen({ title, subtitle, onBack, children }: Props) {
  const styles = useStyles();
  return (
    <ScreenContainer edges={['top']} homeBar style={styles.page}>
      <ScreenHeader title={title} onBack={onBack} />
      <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.list}>
        {!!subtitle && <Text style={styles.subtitle}>{subtitle}</Text>}
        <HasQuietLabels value={true}>{Children.map(children, (row) => row && <RowCard>{row}</RowCard>)}</HasQuietLabels>
      </ScrollView>
    </ScreenContainer>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { paddingHorizontal: 0 },
  list: { gap: spacing.sm, paddingHorizontal: spacing.md, paddingTop: 20, paddingBottom: FOOTER_GAP },
  subtitle: { ...typography.caption, lineHeight: 18, marginBottom: 12, color: theme.textSecondary },
}));
