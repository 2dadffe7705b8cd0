import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, Text } from 'react-native';
import { useT } from '#/i18n';
import { themedStyles, typography, useTheme } from '#/ui/theme';

export function BackButton({ onPress, label }: { onPress: () => void; label?: string }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const text = label ?? t('common.back');
  return (
    <Pressable role="button" aria-label={text || t('common.back')} onPress={onPress} style={styles.button}>
      <Ionicons name="chevron-back" size={15} color={theme.accent} />
      {!!text && <Text style={styles.label}>{text}</Text>}
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  button: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', minHeight: 48, minWidth: 48, gap: 2 },
  label: { ...typography.small, color: theme.accent },
}));
