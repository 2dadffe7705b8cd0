import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { accentTint } from '#/ui/frame';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { categoryLabel } from '../vocabulary';
import { FlagField } from './fields';
import { factLabel, groupedFactsForCategories, OTHER_FACT } from './quickFacts';

interface Props {
  categories: readonly string[];
  ticked: readonly string[];
  onPress: (fact: string) => void;
}

/** What often happens in the chosen categories, to be ticked instead of typed. */
export function QuickFacts({ categories, ticked, onPress }: Props) {
  const styles = useStyles();
  const t = useT();
  const chip = (fact: string) => (
    <FactChip key={fact} label={factLabel(fact, t)} isTicked={ticked.includes(fact)} onPress={() => onPress(fact)} />
  );
  return (
    <FlagField name="facts" label={t('reportForm.quick_facts')}>
      {groupedFactsForCategories(categories).map(({ category, facts }) => (
        <View key={category} style={styles.group}>
          <Text style={styles.heading}>{categoryLabel(category, t)}</Text>
          <View style={styles.chips}>{facts.map(chip)}</View>
        </View>
      ))}
      <View style={styles.chips}>{chip(OTHER_FACT)}</View>
      <Text style={styles.hint}>{t('reportForm.tick_at_least_2_other')}</Text>
    </FlagField>
  );
}

function FactChip({ label, isTicked, onPress }: { label: string; isTicked: boolean; onPress: () => void }) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <Pressable
      role="checkbox"
      aria-checked={isTicked}
      onPress={onPress}
      style={({ pressed }) => [styles.fact, isTicked && styles.ticked, pressed && styles.pressed]}
    >
      <Ionicons
        name={isTicked ? 'checkbox' : 'square-outline'}
        size={18}
        color={isTicked ? theme.accent : theme.textMuted}
      />
      <Text style={styles.label}>{label}</Text>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  group: { gap: spacing.sm, paddingBottom: 6 },
  heading: { ...typography.bodyBold, lineHeight: 22, color: theme.textPrimary },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  fact: {
    maxWidth: '100%',
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 12,
    paddingVertical: spacing.sm,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  ticked: { borderColor: theme.accent, backgroundColor: accentTint(theme.accent) },
  pressed: { opacity: 0.7 },
  label: { flexShrink: 1, ...typography.body, lineHeight: 22, color: theme.textPrimary },
  hint: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
}));
