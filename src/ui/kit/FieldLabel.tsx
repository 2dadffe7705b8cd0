import { Text } from 'react-native';
import { themedStyles } from '#/ui/theme';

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
  label: { fontSize: 12, color: theme.textSecondary },
  suffix: { color: theme.textMuted },
}));
