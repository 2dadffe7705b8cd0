import { StyleSheet, Text, View } from 'react-native';
import { useTheme } from '#/ui/theme';
import { initialColour, initialOf } from './initial';

export function InitialAvatar({ name, size = 72 }: { name: string; size?: number }) {
  const { theme } = useTheme();
  const circle = { width: size, height: size, borderRadius: size / 2, backgroundColor: initialColour(name) };
  return (
    <View aria-hidden style={[styles.circle, circle]}>
      <Text allowFontScaling={false} style={{ fontSize: 0.4 * size, fontWeight: '600', color: theme.white }}>
        {initialOf(name)}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({ circle: { alignItems: 'center', justifyContent: 'center' } });
