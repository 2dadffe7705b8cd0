import type { ReactNode } from 'react';
import { ActivityIndicator, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { inBackground } from '#/base/inBackground';
import { type TextKey, useT } from '#/i18n';
import { useStack } from '#/navigation';
import type { Facing } from '#/platform/camera.types';
import { openAppSettings } from '#/platform/links';
import { ActionButton } from '#/ui/parts/ActionButton';
import { NightTheme, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { useCameraPermission } from '#/ui/useCameraPermission';

interface Props {
  facing: Facing;
  /** Why the camera is needed, what stands there while it starts, and the words of the buttons. */
  texts: Record<'title' | 'reason' | 'allow' | 'settings' | 'notNow' | 'starting', TextKey>;
  children: ReactNode;
}

/** The ground of both camera screens, always dark. Its children are drawn once there is a camera for them. */
export function CapturePage(props: Props) {
  return (
    <NightTheme>
      <Page {...props} />
    </NightTheme>
  );
}

function Page({ facing, texts, children }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const insets = useSafeAreaInsets();
  const { goBack } = useStack();
  const t = useT();
  const camera = useCameraPermission(facing);

  return (
    <View style={[styles.page, { paddingTop: insets.top, paddingBottom: insets.bottom }]}>
      {!camera.isAllowed ? (
        <ScrollView contentContainerStyle={styles.access}>
          <View style={styles.words}>
            <Text role="heading" style={styles.title}>
              {t(texts.title)}
            </Text>
            <Text style={styles.text}>{t(texts.reason)}</Text>
          </View>
          <ActionButton label={t(texts.allow)} onPress={camera.request} />
          <ActionButton label={t(texts.settings)} tone="neutral" onPress={() => inBackground(openAppSettings())} />
          <ActionButton label={t(texts.notNow)} plain onPress={goBack} />
        </ScrollView>
      ) : camera.isFound ? (
        children
      ) : (
        <View style={styles.starting}>
          <ActivityIndicator aria-hidden size="large" color={theme.accent} />
          <Text style={styles.text}>{t(texts.starting)}</Text>
        </View>
      )}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { flex: 1, backgroundColor: theme.background },
  access: { flexGrow: 1, gap: spacing.sm, padding: spacing.lg },
  words: { flexGrow: 1, justifyContent: 'center', gap: spacing.md, paddingBottom: spacing.lg },
  title: { ...typography.h1, textAlign: 'center', color: theme.textPrimary },
  text: { ...typography.h3, lineHeight: 26, fontWeight: '400', textAlign: 'center', color: theme.textSecondary },
  starting: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.md, padding: spacing.lg },
}));
