import { Image, StyleSheet, View } from 'react-native';
import { kestravaLockup, kestravaLockupTint } from './brand';
import { useTheme } from './theme';

export function LaunchSplash() {
  const { theme } = useTheme();
  return (
    <View style={[styles.screen, { backgroundColor: theme.background }]}>
      <Image
        source={kestravaLockup()}
        style={styles.lockup}
        tintColor={kestravaLockupTint(theme)}
        resizeMode="contain"
        accessibilityLabel="Kestrava"
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  lockup: { width: 240, height: 240 },
});
