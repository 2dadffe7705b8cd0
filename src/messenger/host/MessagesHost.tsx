import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { navigationRef, useMessagesTile } from '#/navigation';
import { onBackPress } from '#/platform/backButton';
import { AppButton } from '#/ui/kit/AppButton';
import { spacing, typography, useTheme } from '#/ui/theme';

/** Holds the messenger's place over the main stack, with a way back. */
export function MessagesHost() {
  const { visible, close, setAtRoot } = useMessagesTile();
  const { theme } = useTheme();
  const t = useT();

  useEffect(() => setAtRoot(true), []);
  useEffect(() => {
    if (!visible) return;
    return onBackPress(() => {
      // Behind a gate the messenger is out of sight: the press is not meant for it.
      if (!navigationRef.isReady()) return false;
      close();
      return true;
    });
  }, [visible]);

  return (
    <View style={[styles.page, { backgroundColor: theme.background }]}>
      <Text role="heading" style={{ ...typography.h2, color: theme.textPrimary }}>
        {t('homeBar.messages')}
      </Text>
      <AppButton label={t('common.back')} variant="secondary" onPress={close} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.lg },
});
