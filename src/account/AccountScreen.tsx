import { useState } from 'react';
import { Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { useT } from '#/i18n';
import { useSecureScreen } from '#/navigation';
import { ScreenContainer, ScreenHeader } from '#/ui/frame';
import { AppButton } from '#/ui/kit/AppButton';
import { spacing, typography, useTheme } from '#/ui/theme';

/** Who is signed in, and the way out. */
export function AccountScreen() {
  useSecureScreen(false);
  const { user, logout } = useAuth();
  const { theme } = useTheme();
  const t = useT();
  const [isLeaving, setLeaving] = useState(false);

  const leave = () => {
    setLeaving(true);
    logout().catch(() => setLeaving(false));
  };
  return (
    <ScreenContainer edges={['top']} homeBar>
      <ScreenHeader title={t('account.account')} />
      <View style={{ flex: 1, justifyContent: 'center', gap: spacing.sm }}>
        <Text style={{ ...typography.h2, textAlign: 'center', color: theme.textPrimary }}>{user?.workingName}</Text>
        <Text style={{ ...typography.body, textAlign: 'center', color: theme.textSecondary }}>{user?.email}</Text>
      </View>
      <AppButton
        label={t('account.log_out')}
        variant="secondary"
        loading={isLeaving}
        onPress={leave}
        style={{ marginBottom: spacing.lg }}
      />
    </ScreenContainer>
  );
}
