import { Text } from 'react-native';
import { type TextKey, useT } from '#/i18n';
import { SaidText } from '#/ui/reader';
import { themedStyles, typography } from '#/ui/theme';
import { HoldButton } from '../hold/HoldButton';
import { AddTime } from './AddTime';
import type { useCheckin } from './useCheckin';

/** Measured in letters of the usual size: in a lower window these would cover the time that is left. */
export const LOWEST_WINDOW = 500;

interface Props
  extends Pick<ReturnType<typeof useCheckin>, 'isAdding' | 'isEnding' | 'failed' | 'addTime' | 'sayIAmSafe'> {
  /** How each page says that it did not work. */
  errors: Record<'addTime' | 'safe', TextKey>;
  hint: TextKey;
}

/** The two ways to keep a check-in from raising the alarm. An error stands on top, so that no button moves. */
export function StillSafe({ isAdding, isEnding, failed, addTime, sayIAmSafe, errors, hint }: Props) {
  const styles = useStyles();
  const t = useT();
  return (
    <>
      {failed && <SaidText style={styles.error}>{t(errors[failed])}</SaidText>}
      <AddTime disabled={isAdding || isEnding} onAdd={addTime} />
      <HoldButton
        label={t('armed.hold_safe')}
        tone="safe"
        onHold={sayIAmSafe}
        disabled={isEnding}
        ends={t(errors.safe)}
      />
      <Text style={styles.hint}>{t(hint)}</Text>
    </>
  );
}

const useStyles = themedStyles((theme) => ({
  error: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.dangerText },
  hint: { marginTop: -4, ...typography.small, lineHeight: 19, textAlign: 'center', color: theme.textSecondary },
}));
