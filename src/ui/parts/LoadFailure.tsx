import { useT } from '#/i18n';
import type { IconName } from '#/ui/frame';
import { SaidText } from '#/ui/reader';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { ActionButton } from './ActionButton';
import { StateOfPage } from './EmptyState';

interface Props {
  /** What has failed, in the page's own words. */
  message: string;
  /** Missing where the words themselves say how to try again. */
  onRetry?: () => unknown;
  /** The page's own text for the button. */
  retryLabel?: string;
  /** It is being loaded again. */
  busy?: boolean;
  /** "gold" in the handbook, "onRed" on the ground of an alarm. */
  tone?: 'neutral' | 'gold' | 'onRed';
  icon?: IconName;
}

/**
 * In the place of a page or a list of which nothing is known, since it could not be loaded. Above content that may be
 * out of date stands a `RetryBox` instead.
 */
export function LoadFailure({
  message,
  onRetry,
  retryLabel,
  busy = false,
  tone = 'neutral',
  icon = 'cloud-offline-outline',
}: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  return (
    <StateOfPage icon={icon} color={{ neutral: theme.textSecondary, gold: theme.gold, onRed: theme.dangerInk }[tone]}>
      <SaidText style={[styles.message, tone === 'onRed' && styles.onRed]}>{message}</SaidText>
      {onRetry && (
        <ActionButton
          tone={tone}
          outlined={tone === 'gold'}
          label={retryLabel ?? t('panic.try_again')}
          busy={busy}
          onPress={() => void onRetry()}
          style={styles.retry}
        />
      )}
    </StateOfPage>
  );
}

const useStyles = themedStyles((theme) => ({
  message: { ...typography.body, maxWidth: 320, lineHeight: 22, textAlign: 'center', color: theme.textPrimary },
  onRed: { color: theme.dangerInk },
  retry: { minWidth: 160, marginTop: spacing.sm },
}));
