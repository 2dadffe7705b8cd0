import { useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useTheme } from '#/ui/theme';

/** Most answers come sooner: a wheel that only flashes up disturbs more than it says. */
const PATIENCE_MS = 300;

interface Props {
  /** On a page with colours of its own. */
  color?: string;
  size?: 'small' | 'large';
}

/** In the place of what is still loading: a wheel in the middle of the free room. */
export function Waiting({ color, size = 'large' }: Props) {
  const { theme } = useTheme();
  const [isLong, setLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLong(true), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <View style={styles.room} aria-busy>
      {isLong && <ActivityIndicator size={size} color={color ?? theme.accent} accessibilityLabel="Loading" />}
    </View>
  );
}

// As high as the wheel from the start.
const styles = StyleSheet.create({
  room: { flexGrow: 1, minHeight: 36, alignItems: 'center', justifyContent: 'center' },
});
