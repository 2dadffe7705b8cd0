import { useState } from 'react';
import { Image, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { ApiError } from '#/api/http';
import { useT } from '#/i18n';
import { kestravaLockup, kestravaLockupTint } from '#/ui/brand';
import { ScreenContainer } from '#/ui/frame';
import { AppButton } from '#/ui/kit/AppButton';
import { ErrorBanner } from '#/ui/kit/ErrorBanner';
import { IconField } from '#/ui/kit/IconField';
import { PasswordField } from '#/ui/kit/PasswordField';
import { spacing, useTheme } from '#/ui/theme';

/** Signs in with e-mail address and password. */
export function OnboardingScreen() {
  const { login } = useAuth();
  const { theme } = useTheme();
  const t = useT();
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const [error, setError] = useState('');
  const [isBusy, setBusy] = useState(false);

  const signIn = async () => {
    setBusy(true);
    setError('');
    await login(email.trim(), password).catch((failure) =>
      setError(failure instanceof ApiError ? failure.message : t('account.something_went_wrong')),
    );
    setBusy(false);
  };
  return (
    <ScreenContainer>
      <View style={{ flex: 1, justifyContent: 'center', gap: spacing.md }}>
        <Image
          source={kestravaLockup()}
          tintColor={kestravaLockupTint(theme)}
          style={{ width: 180, height: 180, alignSelf: 'center' }}
          resizeMode="contain"
          alt="Kestrava"
        />
        <ErrorBanner message={error} />
        <IconField
          icon="mail-outline"
          placeholder={t('onboarding.email_address')}
          keyboardType="email-address"
          autoCapitalize="none"
          autoComplete="email"
          value={email}
          onChangeText={setEmail}
        />
        <PasswordField
          icon="lock-closed-outline"
          placeholder={t('onboarding.password')}
          autoComplete="current-password"
          value={password}
          onChangeText={setPassword}
          onSubmitEditing={signIn}
        />
        <AppButton label={t('onboarding.log_in')} loading={isBusy} disabled={!email || !password} onPress={signIn} />
      </View>
    </ScreenContainer>
  );
}
