import Ionicons from '@expo/vector-icons/Ionicons';
import { createContext, type ReactNode, useContext } from 'react';
import { Pressable, Text, View } from 'react-native';
import type { IconName } from '#/ui/frame';
import { themedStyles, typography, useTheme } from '#/ui/theme';

interface Props {
  icon: IconName;
  label: string;
  /** A second line under the label. */
  value?: string;
  /** A sentence under all that. It wraps. */
  note?: string;
  trailing?: 'chevron' | 'open' | 'none';
  /** Takes the place of the end mark, for example a switch. */
  right?: ReactNode;
  onPress?: () => void;
  disabled?: boolean;
}

const SIDE = 14;
const ICON = 17;
const GAP = 12;

/** How far into its row the label begins. */
export const ROW_TEXT_LEFT = SIDE + ICON + GAP;

/** Whether the rows stand in a `SettingsListScreen`, where labels are as quiet as the lines under them. */
export const HasQuietLabels = createContext(false);

/** A row of a `RowCard`. */
export function SettingsRow({
  icon,
  label,
  value,
  note,
  trailing = 'chevron',
  right,
  onPress,
  disabled = false,
}: Props) {
  const styles = useStyles();
  const isQuiet = useContext(HasQuietLabels);
  const { theme } = useTheme();
  const endMark = trailing !== 'none' && (
    <Ionicons
      name={trailing === 'open' ? 'open-outline' : 'chevron-forward'}
      size={16}
      color={theme.textMuted}
      aria-hidden
    />
  );
  const content = (
    <>
      <Ionicons name={icon} size={ICON} color={disabled ? theme.textMuted : theme.textSecondary} aria-hidden />
      <View style={styles.words}>
        <Text style={[styles.label, disabled && styles.disabled, isQuiet && styles.quiet]}>{label}</Text>
        {value !== undefined && (
          <Text style={styles.value} numberOfLines={1} adjustsFontSizeToFit minimumFontScale={0.75}>
            {value}
          </Text>
        )}
        {note && <Text style={styles.value}>{note}</Text>}
      </View>
      {right ?? endMark}
    </>
  );

  if (!onPress) return <View style={styles.row}>{content}</View>;
  return (
    <Pressable
      role={trailing === 'open' ? 'link' : 'button'}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      {content}
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  row: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: GAP,
    paddingHorizontal: SIDE,
    paddingVertical: 10,
  },
  pressed: { opacity: 0.7 },
  words: { flex: 1, gap: 2 },
  label: { ...typography.body, lineHeight: 22, color: theme.textPrimary },
  disabled: { color: theme.textSecondary },
  quiet: { fontSize: 14, lineHeight: 20, color: theme.textSecondary },
  value: { ...typography.caption, lineHeight: 18, color: theme.textSecondary },
}));
