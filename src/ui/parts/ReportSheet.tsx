import Ionicons from '@expo/vector-icons/Ionicons';
import { useEffect, useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import type { Change } from '#/api/outcome';
import { type TextKey, useT } from '#/i18n';
import { ErrorBanner } from '#/ui/kit/ErrorBanner';
import { useChange } from '#/ui/loading';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { showToast } from '#/ui/toast';
import { ActionButton } from './ActionButton';
import { Sheet } from './Sheet';
import { TextArea } from './TextArea';

export interface ReportReason {
  /** The reason's name in calls of the back ends. */
  code: string;
  key: TextKey;
  urgent: boolean;
}

interface Props {
  title: string;
  subtitle: string;
  /** In the order in which they are offered. */
  reasons: readonly ReportReason[];
  /** The sheet makes the report, and shows why that has failed. */
  report(reason: string, note: string): Change;
  onSent(): void;
  /** Removes the sheet. */
  onClose(): void;
  /** The room that the floating tab bar takes, where there is one. */
  bottomInset?: number;
  longestNote?: number;
}

/** Tells the moderators what is wrong with something that a member has written. */
export function ReportSheet({ title, subtitle, reasons, report, onSent, onClose, ...rest }: Props) {
  const { bottomInset, longestNote } = rest;
  const styles = useStyles();
  const t = useT();
  const [chosen, setChosen] = useState<string | null>(null);
  const [note, setNote] = useState('');
  const [error, setError] = useState<string | null>(null);
  const { isBusy, make } = useChange();
  const isOpen = useRef(true);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);

  async function send() {
    if (!chosen) return;
    setError(null);
    const outcome = await make(report(chosen, note));
    if (!outcome) return;
    if (outcome.end !== 'done') {
      setError(outcome.error.message);
      if (!isOpen.current) showToast(outcome.error.message);
      return;
    }
    onSent();
    // Closed while it was sending: by now the caller may show the sheet of another report.
    if (isOpen.current) onClose();
  }

  return (
    <Sheet
      title={title}
      isOpen
      onClose={onClose}
      tabBarRoom={bottomInset}
      footer={
        <>
          <ErrorBanner message={error} />
          <ActionButton label={t('oveloReport.send')} busy={isBusy} disabled={!chosen} onPress={send} />
        </>
      }
    >
      <View style={styles.head}>
        <Text role="heading" style={styles.title}>
          {title}
        </Text>
        <Text style={styles.subtitle}>{subtitle}</Text>
      </View>
      <View role="radiogroup" aria-label={title} style={styles.reasons}>
        {reasons.map((reason) => (
          <ReasonRow
            key={reason.code}
            reason={reason}
            isChosen={reason.code === chosen}
            onPress={() => setChosen(reason.code)}
          />
        ))}
      </View>
      <TextArea
        value={note}
        onChangeText={(text) => {
          setNote(text);
          // With the keyboard up the room is for the note.
          setError(null);
        }}
        maxLength={longestNote}
        placeholder={t('oveloReport.note_placeholder')}
        aria-label={t('oveloReport.note_placeholder')}
        style={styles.note}
      />
    </Sheet>
  );
}

interface RowProps {
  reason: ReportReason;
  isChosen: boolean;
  onPress(): void;
}

function ReasonRow({ reason: { key, urgent }, isChosen, onPress }: RowProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  return (
    <Pressable
      role="radio"
      aria-checked={isChosen}
      onPress={onPress}
      style={({ pressed }) => [styles.row, isChosen && styles.chosen, pressed && styles.pressed]}
    >
      {urgent && <View style={styles.dot} />}
      <Text style={[styles.label, urgent && styles.urgent]}>{t(key)}</Text>
      {isChosen && <Ionicons name="checkmark" size={20} color={theme.accent} />}
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  head: { gap: spacing.xs },
  title: { ...typography.h3, lineHeight: 26, color: theme.textPrimary },
  subtitle: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  reasons: { gap: spacing.sm },
  row: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.md,
  },
  chosen: { borderColor: theme.accent },
  pressed: { opacity: 0.7 },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: theme.danger },
  label: { flex: 1, ...typography.body, lineHeight: 22, color: theme.textPrimary },
  urgent: { fontWeight: '500', color: theme.dangerText },
  note: { minHeight: 76 },
}));
