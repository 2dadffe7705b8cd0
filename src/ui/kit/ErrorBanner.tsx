import { SaidText } from '#/ui/reader';
import { themedStyles, typography } from '#/ui/theme';

export function ErrorBanner({ message }: { message?: string | null }) {
  const styles = useStyles();
  return message ? <SaidText style={styles.banner}>{message}</SaidText> : null;
}

const useStyles = themedStyles((theme) => ({
  banner: {
    padding: 12,
    ...typography.small,
    lineHeight: 19,
    color: theme.dangerText,
    backgroundColor: theme.dangerBg,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: theme.danger,
    overflow: 'hidden',
  },
}));
