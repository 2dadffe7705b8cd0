import type { ComponentType } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '../ui/BottomSheet';
import { CameraIcon, ClockIcon, ImageIcon, OneTimeIcon } from '../ui/icons';
import { themedStyles, useTheme } from '../ui/ThemeProvider';

interface Props {
  bottomInset: number;
  onClose: () => void;
  onPick: (source: 'camera' | 'library') => void;
  oneTime: { isOn: boolean; toggle: () => void; explanation: string };
  timer: { label: string | null; onPress: () => void };
}

/** What can go with a message, and how long it stays. */
export function AttachSheet({ bottomInset, onClose, onPick, oneTime, timer }: Props) {
  const styles = useStyles();
  const then = (act: () => void) => () => {
    onClose();
    act();
  };
  return (
    <BottomSheet title="Add to message" onClose={onClose} bottomInset={bottomInset}>
      <Text role="heading" style={styles.title}>
        Add to message
      </Text>
      <Entry icon={CameraIcon} label="Camera" onPress={then(() => onPick('camera'))} />
      <Entry icon={ImageIcon} label="Photo" onPress={then(() => onPick('library'))} hasLine />
      <Entry
        icon={OneTimeIcon}
        label="One-time"
        sub={oneTime.explanation}
        value={oneTime.isOn ? 'On' : 'Off'}
        isOn={oneTime.isOn}
        onPress={then(oneTime.toggle)}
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
  title: { fontSize: 17, lineHeight: 24, fontWeight: '600', color: theme.text },
  entry: { minHeight: 56, flexDirection: 'row', alignItems: 'center', gap: 14, paddingVertical: 8 },
  line: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: theme.border },
  pressed: { opacity: 0.6 },
  words: { flex: 1, gap: 1 },
  label: { fontSize: 15.5, lineHeight: 22, color: theme.text },
  sub: { fontSize: 12.5, lineHeight: 18, color: theme.textSecondary },
  value: { fontSize: 14, lineHeight: 20, color: theme.muted },
  on: { fontWeight: '600', color: theme.accent },
}));
