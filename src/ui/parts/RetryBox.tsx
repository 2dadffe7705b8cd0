import { Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { SaidText } from '#/ui/reader';
import { radius, spacing, themedStyles, typography } from '#/ui/theme';

interface Props {
  /** What has failed; without it nothing is drawn. */
  message: string | null | undefined;
  onRetry: () => void;
  busy?: boolean;
  /** Stands on the red ground of an alarm. */
  onRed?: boolean;
}

/** Says that something could not be loaded, and offers to try again. What the page still shows may be out of date. */
export function RetryBox({ message, onRetry, busy = false, onRed = false }: Props) {
  const styles = useStyles();
  const t = useT();
  if (!message) return null;
  return (
    <View style={[styles.box, onRed && styles.redBox]}>
      <SaidText style={[styles.text, onRed && styles.redText]}>{message}</SaidText>
      <Pressable
        role="button"
        aria-busy={busy}
        disabled={busy}
        onPress={onRetry}
        style={({ pressed }) => [styles.retry, (pressed || busy) && styles.pressed]}
      >
        <Text style={[styles.retryLabel, onRed && styles.redText]}>{t('panic.try_again')}</Text>
      </Pressable>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  box: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    alignSelf: 'stretch',
    paddingLeft: spacing.md,
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: theme.warningBorder,
    backgroundColor: theme.warningBg,
  },
  redBox: { borderWidth: 0, backgroundColor: 'rgba(0,0,0,0.32)' },
  text: {
    flexGrow: 1,
    flexShrink: 1,
    flexBasis: 140,
    paddingVertical: spacing.sm,
    ...typography.body,
    lineHeight: 21,
    color: theme.textPrimary,
  },
  retry: { minHeight: 48, justifyContent: 'center', paddingHorizontal: spacing.md },
  retryLabel: { ...typography.bodyBold, fontWeight: '700', color: theme.textPrimary },
  redText: { color: theme.dangerInk },
  pressed: { opacity: 0.5 },
}));
