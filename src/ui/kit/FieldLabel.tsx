import { Text } from 'react-native';
import { themedStyles, typography } from '#/ui/theme';

export function FieldLabel({ children, suffix }: { children: string; suffix?: string }) {
  const styles = useStyles();
  return (
    <Text style={styles.label}>
      {children}
      {!!suffix && <Text style={styles.suffix}> {suffix}</Text>}
    </Text>
  );
}

const useStyles = themedStyles((theme) => ({
  label: { ...typography.caption, color: theme.textSecondary },
  suffix: { color: theme.textMuted },
}));
