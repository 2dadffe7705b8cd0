import { useSyncExternalStore } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { SecureModal } from '#/ui/modal';
import { colors, radius, spacing, typography } from '#/ui/theme';
import { backBy, type MaintenanceNotice, maintenanceCard } from './maintenance';

/** Shows why a sub-app is closed, in night colours whatever the mode. */
export function MaintenanceCardHost() {
  const notice = useSyncExternalStore(maintenanceCard.subscribe, maintenanceCard.get);
  return (
    <SecureModal visible={notice !== null} onRequestClose={maintenanceCard.close}>
      {notice && <MaintenanceCard notice={notice} />}
    </SecureModal>
  );
}

function MaintenanceCard({ notice }: { notice: MaintenanceNotice }) {
  const title = `${notice.appLabel} is under maintenance`;
  const when = backBy(notice);
  return (
    <View style={styles.window}>
      <Pressable
        style={StyleSheet.absoluteFill}
        onPress={maintenanceCard.close}
        accessible={false}
        tabIndex={-1}
        aria-hidden
      />
      <View role="alertdialog" aria-label={title} style={styles.card}>
        <ScrollView style={styles.words} contentContainerStyle={styles.wordsContent}>
          <Text style={styles.title}>{title}</Text>
          <Text style={styles.message}>
            {notice.message?.trim() || 'This app is temporarily unavailable. Please check back soon.'}
          </Text>
          {when && <Text style={styles.until}>Back by {when}.</Text>}
        </ScrollView>
        <Pressable
          role="button"
          onPress={maintenanceCard.close}
          style={({ pressed }) => [styles.button, pressed && styles.pressed]}
        >
          <Text style={styles.label}>OK</Text>
        </Pressable>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  window: { flex: 1, justifyContent: 'center', alignItems: 'center', padding: 28, backgroundColor: 'rgba(0,0,0,0.6)' },
  card: {
    width: '100%',
    maxWidth: 360,
    maxHeight: '100%',
    paddingTop: spacing.lg,
    borderRadius: radius.lg,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
    overflow: 'hidden',
  },
  words: { flexGrow: 0 },
  wordsContent: { gap: spacing.sm, paddingHorizontal: spacing.lg, paddingBottom: spacing.lg },
  title: { ...typography.h3, color: colors.textPrimary, textAlign: 'center' },
  message: { ...typography.body, lineHeight: 22, color: colors.textMuted, textAlign: 'center' },
  until: { ...typography.bodyBold, color: colors.textPrimary, textAlign: 'center' },
  button: {
    minHeight: 52,
    justifyContent: 'center',
    padding: spacing.sm,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: colors.border,
  },
  pressed: { backgroundColor: colors.border },
  label: { ...typography.button, color: colors.accent, textAlign: 'center' },
});
