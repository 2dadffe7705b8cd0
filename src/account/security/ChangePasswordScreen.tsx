/*
 * Takes the current password and the new one twice, checks them on the phone, and asks the back
 * end to make the change. A success notes the new password with the session, empties the fields
 * and shows a confirmation. A failure keeps the entries, so the user can correct them and try
 * again. When it is unknown whether the change was made, the screen shows the error but goes on to
 * learn the end.
 */
import { useRef, useState } from 'react';
import { Text, type TextInput } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { changePassword } from '#/api/account';
import { isSessionOver } from '#/api/client';
import { learnEnd } from '#/api/outcome';
import { useT } from '#/i18n';
import { PasswordField } from '#/ui/kit';
import { useChange } from '#/ui/loading';
import { ActionButton } from '#/ui/parts/ActionButton';
import { Field } from '#/ui/parts/Field';
import { SaidText } from '#/ui/reader';
import { themedStyles, typography } from '#/ui/theme';
import { SettingsPage } from '../parts/SettingsPage';
import { type PasswordEntries, passwordFault } from './rules';

/**
 * The starting state, and the one put back after a success, so that no password stays in the
 * fields.
 */
const EMPTY: PasswordEntries = { current: '', next: '', repeated: '' };

export function ChangePasswordScreen() {
  const t = useT();
  const styles = useStyles();
  const { token, notePasswordChanged } = useAuth();
  const [entries, setEntries] = useState(EMPTY);
  const { isBusy, make } = useChange();
  const [error, setError] = useState<string | null>(null);
  const [isDone, setDone] = useState(false);
  // The two refs let the keyboard's next key move from the current password to the new one, and
  // from there to its repetition.
  const next = useRef<TextInput>(null);
  const repeated = useRef<TextInput>(null);
  // Merges one field into the latest entries, leaving the other two as they are.
  const type = (change: Partial<PasswordEntries>) => setEntries((before) => ({ ...before, ...change }));

  async function save() {
    // A confirmation from an earlier change must not stand beside a new error.
    setDone(false);
    const fault = passwordFault(entries);
    // Nothing is sent while there is a fault; only the first one is shown, so a short password is
    // reported before a mismatch.
    if (fault) return setError(t(fault));
    if (!token) return;
    setError(null);
    const change = changePassword(token, entries.current, entries.next);
    const outcome = await make(change, JSON.stringify(entries));
    if (!outcome) return;
    if (outcome.end === 'done') {
      // These entries are those of the render in which save was started, so typing during the
      // request does not alter which password is noted.
      notePasswordChanged(token, entries.next);
      setEntries(EMPTY);
      setDone(true);
      return;
    }
    // The error is shown before the wait below. If the change then proves to have been made, the
    // password is noted, but the message and the fields stay as they are.
    setError(outcome.error.message);
    // The backup of saved people must follow the password, even if the user gives up here.
    if (outcome.end === 'unknown' && (await learnEnd(change, () => isSessionOver(token))))
      notePasswordChanged(token, entries.next);
  }

  // The footer button and the keyboard's submit key on the last field both start save.
  return (
    <SettingsPage
      title={t('account.change_password')}
      message={error}
      footer={<ActionButton label={t('account.save_new_password')} busy={isBusy} onPress={save} />}
    >
      <Text style={styles.lead}>{t('account.choose_a_strong_password_you')}</Text>
      {isDone && <SaidText style={styles.done}>Password updated.</SaidText>}
      <Field label={t('account.current_password')}>
        <PasswordField
          icon="lock-closed-outline"
          aria-label={t('account.current_password')}
          placeholder="••••••••"
          autoComplete="current-password"
          value={entries.current}
          onChangeText={(current) => type({ current })}
          submitBehavior="submit"
          returnKeyType="next"
          onSubmitEditing={() => next.current?.focus()}
        />
      </Field>
      <Field label={t('account.new_password')}>
        <PasswordField
          ref={next}
          icon="key-outline"
          aria-label={t('account.new_password')}
          placeholder={t('account.at_least_8_characters')}
          autoComplete="new-password"
          value={entries.next}
          onChangeText={(text) => type({ next: text })}
          submitBehavior="submit"
          returnKeyType="next"
          onSubmitEditing={() => repeated.current?.focus()}
        />
      </Field>
      <Field label={t('account.confirm_new_password')}>
        <PasswordField
          ref={repeated}
          icon="checkmark-circle-outline"
          aria-label={t('account.confirm_new_password')}
          placeholder="••••••••"
          autoComplete="new-password"
          value={entries.repeated}
          onChangeText={(text) => type({ repeated: text })}
          onSubmitEditing={save}
        />
      </Field>
    </SettingsPage>
  );
}

const useStyles = themedStyles((theme) => ({
  lead: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  done: { ...typography.bodyBold, lineHeight: 22, color: theme.success },
}));
