import Ionicons from '@expo/vector-icons/Ionicons';
import { Text, View } from 'react-native';
import type { IconName } from '#/ui/frame';
import { themedStyles, typography, useTheme } from '#/ui/theme';

/** A small thing to know about a report, after its icon. */
export function Fact({ icon, text }: { icon: IconName; text: string }) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.fact}>
      <Ionicons name={icon} size={14} color={theme.textMuted} />
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  fact: { flexDirection: 'row', alignItems: 'center', gap: 5, maxWidth: '100%' },
  text: { flexShrink: 1, ...typography.small, lineHeight: 19, color: theme.textSecondary },
}));
