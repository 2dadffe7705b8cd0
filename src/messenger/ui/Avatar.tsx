import { useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';

interface Props {
  /** The initial that stands in for a picture. */
  label: string;
  color: string;
  size?: number;
  radius?: number;
  /** The address of a picture. */
  photo?: string;
}

const half = (value: number) => Math.floor(value + 0.5);

export function Avatar({ label, color, size = 38, radius, photo }: Props) {
  const [failed, setFailed] = useState<string>();
  const borderRadius = radius ?? Math.max(7, half(size * 0.28));
  const isShown = !!photo && failed !== photo;
  return (
    <View aria-hidden style={[styles.square, { width: size, height: size, borderRadius, backgroundColor: color }]}>
      {isShown ? (
        <Image source={{ uri: photo }} onError={() => setFailed(photo)} style={{ width: size, height: size }} />
      ) : (
        <Text allowFontScaling={false} style={[styles.label, { fontSize: half(size * 0.37) }]}>
          {label}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  square: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  label: { fontWeight: '700', color: '#ffffff' },
});
