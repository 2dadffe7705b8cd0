import { Image, StyleSheet, useWindowDimensions } from 'react-native';
import { backgroundById, useTheme } from '#/ui/theme';

/** The user's chosen picture behind a whole window. */
export function BackgroundField() {
  const { backgroundId } = useTheme();
  const { width, height } = useWindowDimensions();
  const { image } = backgroundById(backgroundId);
  if (!image) return null;
  return <Image source={image} style={[styles.picture, { width, height }]} resizeMode="cover" fadeDuration={0} />;
}

const styles = StyleSheet.create({ picture: { position: 'absolute', top: 0, left: 0 } });
