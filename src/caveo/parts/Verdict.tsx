import Ionicons from '@expo/vector-icons/Ionicons';
import { View } from 'react-native';
import type { IconName } from '#/ui/frame';
import { SaidText } from '#/ui/reader';
import { radius, themedStyles, typography, useTheme } from '#/ui/theme';

/** The answer to a search, to be read from an arm's length: full red for danger, a quiet green for anything else. */
export function Verdict({ tone, icon, children }: { tone: 'danger' | 'success'; icon: IconName; children: string }) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={[styles.banner, styles[tone]]}>
      <Ionicons name={icon} size={30} color={tone === 'danger' ? theme.dangerInk : theme.success} />
      <SaidText style={[styles.words, tone === 'danger' && styles.dangerWords]}>{children}</SaidText>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: 72,
    paddingHorizontal: 18,
    paddingVertical: 14,
    borderWidth: 1,
    borderRadius: radius.md,
  },
  danger: { backgroundColor: theme.danger, borderColor: theme.danger },
  success: { backgroundColor: theme.successBg, borderColor: theme.successBorder },
  words: { flex: 1, ...typography.h3, lineHeight: 26, fontWeight: '700', color: theme.success },
  dangerWords: { color: theme.dangerInk },
}));
