/*
 * Lists the security settings: two rows open screens of their own, and two work on the app lock
 * directly. The screen keeps no state; the lock's values decide what the toggle and the PIN row
 * show.
 */
import { inBackground } from '#/base/inBackground';
import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import { useAppLock } from '#/ui/lock';
import { Toggle } from '#/ui/parts/Toggle';
import { SettingsListScreen, SettingsRow } from '#/ui/settings';

export function SecurityScreen() {
  const t = useT();
  const { goBack, navigate } = useStack();
  // The toggle shows biometricLockEnabled and not the tap itself, so it moves only when the lock's
  // value changes. hasPin only chooses the label; both labels start the same setup.
  const { biometricLockEnabled, hasPin, setBiometricLockEnabled, requestManualPinSetup } = useAppLock();
  return (
    <SettingsListScreen title={t('account.security')} onBack={goBack}>
      <SettingsRow
        icon="lock-closed-outline"
        label={t('account.change_password_2')}
        onPress={() => navigate('ChangePassword')}
      />
      <SettingsRow
        icon="finger-print-outline"
        label={t('account.biometric_lock')}
        right={
          <Toggle
            label={t('account.biometric_lock')}
            value={biometricLockEnabled}
            onChange={(on) => inBackground(setBiometricLockEnabled(on))}
          />
        }
      />
      <SettingsRow
        icon="keypad-outline"
        label={t(hasPin ? 'account.change_pin' : 'account.set_a_pin')}
        onPress={requestManualPinSetup}
      />
      <SettingsRow
        icon="phone-portrait-outline"
        label={t('account.signedin_devices')}
        onPress={() => navigate('Devices')}
      />
    </SettingsListScreen>
  );
}
