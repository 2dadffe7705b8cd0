/*
 * Shows what a password reset would cost someone with a Messages backup, and offers two ways on:
 * change the password instead, or reset anyway. The wording depends on whether a recovery phrase
 * exists, and the number of saved people is written into it. Neither button closes the warning
 * here; the parent decides when it is no longer drawn.
 */
import { useEffect } from 'react';
import { Keyboard, Pressable, ScrollView, StyleSheet, Text } from 'react-native';
import type { MessagesBackupSummary } from '#/api/backupState';
import { Dialog } from '#/ui/modal';
import { ActionButton } from '#/ui/parts/ActionButton';
import { radius, spacing, themedStyles, typography } from '#/ui/theme';

interface Props {
  state: MessagesBackupSummary;
  onChangeInstead(): void;
  onResetAnyway(): void;
}

/**
 * Used when a recovery phrase exists: the password stops opening the backup, but the phrase still
 * does. A count of 12 gives "your 12 saved people can still be restored".
 */
const withPhrase = (count: number) => ({
  title: 'A reset locks your saved people to your recovery phrase',
  body: 'Resetting your password means your password will no longer open your Messages backup. You will need your twelve word recovery phrase to get your people back on a new phone.',
  bullets: [
    `✓ With your recovery phrase, your ${count} saved people can still be restored`,
    '✕ Without it, they cannot be recovered by anyone, including us',
  ],
  closing: 'If you remember your current password, change it instead and nothing changes.',
  anyway: 'Reset anyway',
});

/**
 * Used when the password is the only key, so the loss is final and the last button says so. It
 * must return the same fields as the other wording, since the dialog draws either one without
 * knowing which it got.
 */
const withoutPhrase = (count: number) => ({
  title: 'This will lose your saved people',
  body: 'Your Messages backup is unlocked by your password. Resetting it means the backup can never be opened again, by anyone, including us.',
  bullets: [
    `✕ ${count} saved people and the names you gave them`,
    '✓ Your account, your handle and everything else are unaffected',
  ],
  closing: 'If you remember your current password, change it instead of resetting it and you keep everything.',
  anyway: 'Reset anyway and lose them',
});

/** Warns that a password reset makes the messenger's backup unreadable. Covers the whole screen. */
export function MessagesResetWarning({ state, onChangeInstead, onResetAnyway }: Props) {
  const styles = useStyles();
  // It would cover the buttons.
  useEffect(() => Keyboard.dismiss(), []);
  // The flag picks the function first, and the count is then passed to whichever was picked. The
  // bullets later serve as React keys, so no two in one list may be alike.
  const words = (state.hasRecoveryPhrase ? withPhrase : withoutPhrase)(state.savedCount);
  return (
    <ScrollView style={styles.scrim} contentContainerStyle={styles.middle}>
      <Dialog label={words.title} style={styles.card}>
        <Text role="heading" style={styles.title}>
          {words.title}
        </Text>
        <Text style={styles.body}>{words.body}</Text>
        {words.bullets.map((bullet) => (
          <Text key={bullet} style={styles.bullet}>
            {bullet}
          </Text>
        ))}
        <Text style={styles.closing}>{words.closing}</Text>
        <ActionButton label="I remember it, change it instead" onPress={onChangeInstead} style={styles.keep} />
        <Pressable role="button" onPress={onResetAnyway} style={styles.anyway}>
          <Text style={styles.anywayLabel}>{words.anyway}</Text>
        </Pressable>
      </Dialog>
    </ScrollView>
  );
}

/**
 * `flexGrow` on the content makes it at least as tall as the scroll view: a short card sits in the
 * middle, and one taller than the screen, as with large system text, can be scrolled to its
 * buttons.
 */
const useStyles = themedStyles((theme) => ({
  scrim: {
    ...StyleSheet.absoluteFill,
    zIndex: 10,
    backgroundColor: 'rgba(10,8,13,0.7)',
  },
  middle: { flexGrow: 1, justifyContent: 'center', padding: 24 },
  card: {
    gap: 12,
    padding: 20,
    backgroundColor: theme.surface,
    borderRadius: radius.lg,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.border,
  },
  title: { ...typography.h3, color: theme.textPrimary },
  body: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  bullet: { ...typography.body, lineHeight: 22, color: theme.textPrimary },
  closing: { ...typography.small, lineHeight: 19, color: theme.textMuted },
  keep: { marginTop: spacing.sm },
  anyway: { minHeight: 48, alignItems: 'center', justifyContent: 'center' },
  anywayLabel: { ...typography.button, textAlign: 'center', color: theme.dangerText },
}));
