import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { ActionButton } from '#/ui/parts/ActionButton';
import { spacing, themedStyles, typography } from '#/ui/theme';
import { Lockup } from '../parts/Lockup';
import { SmallText } from '../parts/SmallText';

interface Props {
  /** The way to a new account is being looked up. */
  isOpening: boolean;
  onCreateAccount(): void;
  onLogIn(): void;
}

export function WelcomeStep({ isOpening, onCreateAccount, onLogIn }: Props) {
  const t = useT();
  const styles = useStyles();
  return (
    <View style={styles.page}>
      <View style={styles.brand}>
        <Lockup size={160} />
        <Text style={styles.tagline}>{t('onboarding.tagline')}</Text>
      </View>
      <ActionButton label={t('onboarding.create_account')} busy={isOpening} onPress={onCreateAccount} />
      <ActionButton label={t('onboarding.log_in')} tone="neutral" onPress={onLogIn} />
      <SmallText>{t('onboarding.small_print')}</SmallText>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { flexGrow: 1, gap: 12 },
  brand: { flexGrow: 1, justifyContent: 'center', gap: spacing.lg, paddingVertical: spacing.xl },
  tagline: { ...typography.body, lineHeight: 24, textAlign: 'center', color: theme.textSecondary },
}));
