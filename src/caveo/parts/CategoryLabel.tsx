import Ionicons from '@expo/vector-icons/Ionicons';
import { Text, View } from 'react-native';
import type { IconName } from '#/ui/frame';
import { radius, themedStyles, typography, useTheme } from '#/ui/theme';

interface Props {
  icon: IconName;
  tint: 'red' | 'green';
  children: string;
}

/** A report's category. Warnings have a red background: red letters alone are hard to see for colour-blind people. */
export function CategoryLabel({ icon, tint, children }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const ink = tint === 'red' ? theme.dangerInk : theme.success;
  return (
    <View style={[styles.category, tint === 'red' && styles.warning]}>
      <Ionicons name={icon} size={19} color={ink} />
      <Text style={[styles.label, { color: ink }]}>{children}</Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  category: { alignSelf: 'flex-start', flexDirection: 'row', gap: 8, maxWidth: '100%' },
  warning: {
    paddingLeft: 9,
    paddingRight: 12,
    paddingVertical: 6,
    borderRadius: radius.md,
    backgroundColor: theme.danger,
  },
  label: { flexShrink: 1, ...typography.body, lineHeight: 22, fontWeight: '700' },
}));
