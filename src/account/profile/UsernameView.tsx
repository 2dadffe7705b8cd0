import Ionicons from '@expo/vector-icons/Ionicons';
import { Text, View } from 'react-native';
import { type TextKey, useT } from '#/i18n';
import { IconField } from '#/ui/kit';
import { ActionButton } from '#/ui/parts/ActionButton';
import { Field } from '#/ui/parts/Field';
import { SaidText } from '#/ui/reader';
import { themedStyles, typography, useTheme } from '#/ui/theme';
import { USERNAME_MAX, USERNAME_MIN } from '#/ui/usernames';
import { SettingsPage } from '../parts/SettingsPage';
import type { Profile } from './useProfile';
import { useUsername } from './useUsername';

const STATUS_TEXTS = new Map<string | null, TextKey>([
  ['available', 'account.draft_is_available'],
  ['taken', 'account.that_username_is_already_taken'],
  ['reserved', 'account.that_username_is_reserved_and'],
  ['invalid', 'account.that_username_is_not_allowed'],
]);

/** The one free change of the username. */
export function UsernameView({ profile, onBack }: { profile: Profile; onBack: () => void }) {
  const t = useT();
  const styles = useStyles();
  const username = useUsername(profile, onBack);
  const { candidate, isValid } = username;
  return (
    <SettingsPage
      title={t('account.change_username')}
      onBack={onBack}
      message={username.message}
      footer={
        <ActionButton
          label={t('account.save_username')}
          disabled={!username.canSave}
          busy={username.isSaving}
          onPress={username.save}
        />
      }
    >
      <Text style={styles.lead}>{t('account.username_current', { username: profile.account.username })}</Text>
      <Field label={t('account.new_username')}>
        <IconField
          icon="at-outline"
          aria-label={t('account.new_username')}
          placeholder={t('account.newhandle')}
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="off"
          value={candidate}
          onChangeText={username.type}
        />
        <Text style={styles.rules}>{t('account.username_rules', { min: USERNAME_MIN, max: USERNAME_MAX })}</Text>
        {isValid && <Status {...username} />}
      </Field>
    </SettingsPage>
  );
}

/** Keeps its height while there is nothing to say. */
function Status({
  candidate,
  status,
  isChecking,
}: Pick<ReturnType<typeof useUsername>, 'candidate' | 'status' | 'isChecking'>) {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  const isAvailable = status === 'available';
  const color = isAvailable ? theme.accent : theme.dangerText;
  const text = isChecking ? 'account.checking_availability' : STATUS_TEXTS.get(status);
  return (
    <View style={styles.status}>
      {/* The two colours are alike. */}
      {text && !isChecking && (
        <Ionicons name={isAvailable ? 'checkmark-circle' : 'close-circle'} size={18} color={color} aria-hidden />
      )}
      <SaidText style={[styles.statusText, { color }]}>{text ? t(text, { draft: candidate }) : ' '}</SaidText>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  lead: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  rules: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  status: { flexDirection: 'row', gap: 6 },
  statusText: { flexShrink: 1, ...typography.body, lineHeight: 22 },
}));
