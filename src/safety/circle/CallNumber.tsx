import { useEffect, useState } from 'react';
import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { AppTextInput } from '#/ui/kit';
import { ActionButton } from '#/ui/parts/ActionButton';
import { SaidText } from '#/ui/reader';
import { spacing, themedStyles, typography } from '#/ui/theme';
import type { CircleState } from './useCircle';

const SAVED_MS = 1500;

/** The number that the user's three should ring. It can be changed only once the present one is known. */
export function CallNumber({ number, isBusy, saveNumber }: Pick<CircleState, 'number' | 'isBusy' | 'saveNumber'>) {
  const styles = useStyles();
  const t = useT();
  const [edit, setEdit] = useState<string | null>(null);
  const [outcome, setOutcome] = useState<'saved' | 'failed' | null>(null);
  const isKnown = number.value !== undefined;
  const text = edit ?? number.value ?? '';

  // What the back end holds replaces an edit that was never saved.
  const isFresh = !number.isLoading && !number.hasFailed;
  useEffect(() => {
    if (isFresh) setEdit(null);
  }, [isFresh]);

  useEffect(() => {
    if (outcome !== 'saved') return;
    const timer = setTimeout(() => setOutcome(null), SAVED_MS);
    return () => clearTimeout(timer);
  }, [outcome]);

  const save = async () => {
    setOutcome(null);
    const isSaved = await saveNumber(text);
    if (isSaved) setEdit(null);
    setOutcome(isSaved ? 'saved' : 'failed');
  };
  return (
    <View style={styles.section}>
      <Text style={styles.hint}>{t('yourThree.call_number_hint')}</Text>
      <View style={styles.row}>
        <View style={styles.field}>
          <AppTextInput
            aria-label={t('yourThree.call_number_label')}
            placeholder={t('yourThree.your_number')}
            keyboardType="phone-pad"
            autoComplete="tel"
            maxLength={32}
            editable={isKnown}
            value={text}
            onChangeText={setEdit}
          />
        </View>
        <ActionButton
          label={outcome === 'saved' ? t('yourThree.saved') : t('yourThree.save')}
          tone="neutral"
          disabled={isBusy || !isKnown}
          onPress={save}
        />
      </View>
      {outcome === 'failed' && <SaidText style={styles.error}>{t('yourThree.save_number_error')}</SaidText>}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  section: { gap: spacing.sm },
  hint: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  field: { flex: 1 },
  error: { ...typography.body, lineHeight: 22, color: theme.dangerText },
}));
