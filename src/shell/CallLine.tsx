import Ionicons from '@expo/vector-icons/Ionicons';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { callLine, deafSecond } from '#/navigation';
import { themedStyles, useTheme } from '#/ui/theme';

interface Props {
  /** Leads back to the call's page; missing behind a gate. */
  onOpen?: () => void;
}

/** Stands above every page while a call goes on out of sight, so that the microphone is never open unnoticed. */
export function CallLine({ onOpen }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { top } = useSafeAreaInsets();
  const line = useSyncExternalStore(callLine.subscribe, callLine.get);
  const isDeaf = useSyncExternalStore(deafSecond.subscribe, deafSecond.get) > 0;
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, []);
  if (!line) return null;
  const status = line.status(now);
  return (
    <View style={[styles.line, { paddingTop: top }, isDeaf && styles.deaf]}>
      <Pressable role="button" aria-label={status} disabled={!onOpen} onPress={onOpen} style={styles.status}>
        <Ionicons name="call" size={16} color={theme.success} />
        <Text numberOfLines={1} style={styles.text}>
          {status}
        </Text>
      </Pressable>
      <Pressable role="button" onPress={line.end} style={({ pressed }) => [styles.end, pressed && styles.pressed]}>
        <Text style={styles.endLabel}>{line.endLabel}</Text>
      </Pressable>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: 1,
    borderBottomColor: theme.border,
    backgroundColor: theme.surface,
  },
  // It comes up together with a page that covers the call: a touch meant for the call must not bring that back.
  deaf: { pointerEvents: 'none' },
  status: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 48, paddingLeft: 24 },
  text: { flexShrink: 1, fontSize: 15, lineHeight: 21, fontVariant: ['tabular-nums'], color: theme.textPrimary },
  end: { minHeight: 48, minWidth: 72, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 24 },
  endLabel: { fontSize: 15, lineHeight: 21, fontWeight: '600', color: theme.dangerText },
  pressed: { opacity: 0.7 },
}));
