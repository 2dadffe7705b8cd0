/*
 * Shows a translated line followed by the support address and opens a mail to it when pressed. The
 * handler sits on the outer text, so the words and the address nested in it act as one link.
 */
import { Text } from 'react-native';
import { useT } from '#/i18n';
import { openAddress, SUPPORT_EMAIL } from '#/ui/links';
import { themedStyles, typography } from '#/ui/theme';

/** Where to ask when the page does not help. */
export function SupportLine() {
  const t = useT();
  const styles = useStyles();
  return (
    <Text role="link" style={styles.line} onPress={() => openAddress(`mailto:${SUPPORT_EMAIL}`)}>
      {t('onboarding.questions_email')} <Text style={styles.address}>{SUPPORT_EMAIL}</Text>
    </Text>
  );
}

const useStyles = themedStyles((theme) => ({
  line: { paddingVertical: 14, ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  address: { color: theme.accent },
}));
