/*
 * Draws the brand picture in a square of the given size, centred in its column and tinted to suit
 * the theme.
 */
import { Image } from 'react-native';
import { kestravaLockup, kestravaLockupTint } from '#/ui/brand';
import { useTheme } from '#/ui/theme';

export function Lockup({ size }: { size: number }) {
  const { theme } = useTheme();
  return (
    <Image
      source={kestravaLockup()}
      tintColor={kestravaLockupTint(theme)}
      style={{ width: size, height: size, alignSelf: 'center' }}
      resizeMode="contain"
      alt="Kestrava"
    />
  );
}
