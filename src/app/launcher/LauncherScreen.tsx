import { Image, View } from 'react-native';
import { useT } from '#/i18n';
import { kestravaLockup, kestravaLockupTint } from '#/ui/brand';
import { ScreenContainer } from '#/ui/frame';
import { AppButton } from '#/ui/kit/AppButton';
import { useTheme } from '#/ui/theme';
import { useStack } from '../useStack';

/** Holds the launcher's place: the brand and the way to the account. */
export function LauncherScreen() {
  const { theme } = useTheme();
  const t = useT();
  const stack = useStack();
  return (
    <ScreenContainer>
      <View style={{ flex: 1, justifyContent: 'center', alignItems: 'center' }}>
        <Image
          source={kestravaLockup()}
          tintColor={kestravaLockupTint(theme)}
          style={{ width: 240, height: 240 }}
          alt="Kestrava"
        />
      </View>
      <AppButton
        label={t('account.account')}
        variant="secondary"
        onPress={() => stack.navigate('Account')}
        style={{ marginBottom: 24 }}
      />
    </ScreenContainer>
  );
}
