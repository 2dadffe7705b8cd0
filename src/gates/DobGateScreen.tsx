import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { setDateOfBirth } from '#/api/account';
import { isSessionOver } from '#/api/client';
import { inBackground } from '#/base/inBackground';
import { useT } from '#/i18n';
import { dateOfBirthFault } from '#/ui/dateOfBirth';
import { FieldLabel, IconField } from '#/ui/kit';
import { SUPPORT_EMAIL } from '#/ui/links';
import { useChange } from '#/ui/loading';
import { showSecureAlert } from '#/ui/modal';
import { SlidingBanner } from '#/ui/parts/SlidingBanner';
import { spacing } from '#/ui/theme';
import { GateButton, GateLink, GateScreen, GateText, GateTitle } from './GateScreen';

/** Asks once for a missing date of birth. The back end decides whether the user is old enough. */
export function DobGateScreen() {
  const { token, clearDobRequired, logout } = useAuth();
  const t = useT();
  const [text, setText] = useState('');
  const [message, setMessage] = useState('');
  const { isBusy: isSending, make } = useChange();
  const [isClosed, setClosed] = useState(false);

  const signOut = () => inBackground(logout(token));

  const showClosedAccount = () =>
    showSecureAlert(
      t('dobGate.account_closed'),
      `${t('dobGate.this_account_is_registered_to')} ${SUPPORT_EMAIL}.`,
      [{ text: 'OK', onPress: signOut }],
      { cancelable: false },
    );

  const handleSubmit = async () => {
    const date = text.trim();
    const fault = dateOfBirthFault(date, Date.now());
    setMessage(fault ? t(fault) : '');
    if (fault || !token) return;

    const outcome = await make(setDateOfBirth(token, date), date);
    // She may have signed out meanwhile, and somebody else have signed in.
    if (!outcome || isSessionOver(token)) return;
    if (outcome.end === 'done') return clearDobRequired(token);
    const { code, message: words } = outcome.error;
    if (code === 'DOB_ALREADY_SET') return clearDobRequired(token);
    if (code !== 'UNDER_18') return setMessage(words);
    setClosed(true);
    showClosedAccount();
  };

  return (
    <GateScreen
      hasKeyboard
      footer={
        <>
          <GateButton label={t('dobGate.continue')} busy={isSending || isClosed} onPress={handleSubmit} />
          <GateLink label={t('dobGate.sign_out')} onPress={signOut} />
        </>
      }
    >
      <GateTitle isSmall>{t('dobGate.confirm_your_date_of_birth')}</GateTitle>
      <GateText>{t('dobGate.kestrava_now_verifies_age_across')}</GateText>
      <View style={styles.form}>
        <SlidingBanner message={message} gap={spacing.sm} />
        <FieldLabel>{t('dobGate.date_of_birth')}</FieldLabel>
        <IconField
          icon="calendar-outline"
          aria-label={t('dobGate.date_of_birth')}
          placeholder={t('dobGate.yyyymmdd')}
          autoCapitalize="none"
          // The phone keyboard is the one that has digits and the hyphen.
          keyboardType="phone-pad"
          value={text}
          onChangeText={setText}
          onSubmitEditing={handleSubmit}
        />
      </View>
    </GateScreen>
  );
}

const styles = StyleSheet.create({ form: { gap: spacing.sm, marginTop: spacing.xl } });
