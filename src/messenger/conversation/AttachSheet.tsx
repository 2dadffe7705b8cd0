import type { ComponentType } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { typography } from '#/ui/theme';
import { BottomSheet } from '../ui/BottomSheet';
import { CameraIcon, ClockIcon, ImageIcon, OneTimeIcon } from '../ui/icons';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import type { Attachments } from './useAttachments';

interface Props {
  bottomInset: number;
  attachments: Attachments;
  /** What the one-time setting does in this thread. */
  oneTime: string;
  timer: { label: string | null; onPress: () => void };
}

/** What can go with a message, and how long it stays. */
export function AttachSheet({ bottomInset, attachments, oneTime, timer }: Props) {
  const styles = useStyles();
  const { isOneTime, setOneTime, pick } = attachments;
  const close = () => attachments.setSheetOpen(false);
  const then = (act: () => void) => () => {
    close();
    act();
  };
  return (
    <BottomSheet title="Add to message" onClose={close} bottomInset={bottomInset}>
      <Text role="heading" style={styles.title}>
        Add to message
      </Text>
      <Entry icon={CameraIcon} label="Camera" onPress={then(() => void pick('camera'))} />
      <Entry icon={ImageIcon} label="Photo" onPress={then(() => void pick('library'))} hasLine />
      <Entry
        icon={OneTimeIcon}
        label="One-time"
        sub={oneTime}
        value={isOneTime ? 'On' : 'Off'}
        isOn={isOneTime}
        onPress={then(() => setOneTime(!isOneTime))}
        hasLine
      />
      <Entry
        icon={ClockIcon}
        label="Disappearing"
        sub="Every message here auto-deletes"
        value={timer.label ?? 'Off'}
        isOn={timer.label !== null}
        onPress={then(timer.onPress)}
        hasLine
      />
    </BottomSheet>
  );
}

interface EntryProps {
  icon: ComponentType<{ color: string; size?: number }>;
  label: string;
  sub?: string;
  value?: string;
  isOn?: boolean;
  hasLine?: boolean;
  onPress: () => void;
}

function Entry({ icon: Icon, label, sub, value, isOn = false, hasLine = false, onPress }: EntryProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <Pressable
      role="button"
      onPress={onPress}
      style={({ pressed }) => [styles.entry, hasLine && styles.line, pressed && styles.pressed]}
    >
      <Icon color={isOn ? theme.accent : theme.muted} size={21} />
      <View style={styles.words}>
        <Text style={styles.label}>{label}</Text>
        {sub && <Text style={styles.sub}>{sub}</Text>}
      </View>
      {value && <Text style={[styles.value, isOn && styles.on]}>{value}</Text>}
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  title: { ...typography.h3, lineHeight: 26, color: theme.text },
  entry: { minHeight: 56, flexDirection: 'row', alignItems: 'center', gap: 14, paddingVertical: 8 },
  line: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: theme.border },
  pressed: { opacity: 0.6 },
  words: { flex: 1, gap: 1 },
  label: { ...typography.body, lineHeight: 22, color: theme.text },
  sub: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  value: { ...typography.body, lineHeight: 22, color: theme.muted },
  on: { fontWeight: '600', color: theme.accent },
}));
