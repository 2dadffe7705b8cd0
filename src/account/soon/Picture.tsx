import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { IconName } from '#/ui/frame';
import { colors, radius, typography } from '#/ui/theme';
import { usePictureColors } from './pictureColors';

const VERIFIED = '#4caf50';

interface PersonProps {
  name: string;
  color: string;
  /** Under the name. */
  line: string;
  /** At the end of the row. */
  children?: ReactNode;
}

/** A verified member, as the pictures show one. Their letters keep their size, as the pictures do. */
export function PicturePerson({ name, color, line, children }: PersonProps) {
  return (
    <View style={styles.person}>
      <View style={[styles.face, { backgroundColor: color }]}>
        <Text allowFontScaling={false} style={styles.initial}>
          {name.charAt(0).toUpperCase()}
        </Text>
      </View>
      <View style={styles.words}>
        <View style={styles.nameRow}>
          <Text allowFontScaling={false} style={styles.name}>
            {name}
          </Text>
          <Ionicons name="shield-checkmark" size={13} color={VERIFIED} />
        </View>
        <Text allowFontScaling={false} style={styles.line}>
          {line}
        </Text>
      </View>
      {children}
    </View>
  );
}

export function PicturePill({ label, icon }: { label: string; icon?: IconName }) {
  const { accent, tint } = usePictureColors();
  return (
    <View style={[styles.pill, { backgroundColor: tint }]}>
      {icon && <Ionicons name={icon} size={12} color={accent} />}
      <Text allowFontScaling={false} style={[styles.pillLabel, { color: icon ? accent : colors.textPrimary }]}>
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  person: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  face: { width: 40, height: 40, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  initial: { ...typography.h3, fontWeight: '700', color: colors.white },
  words: { flex: 1, gap: 1 },
  nameRow: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  name: { ...typography.body, fontWeight: '700', color: colors.textPrimary },
  line: { ...typography.caption, color: colors.textSecondary },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: radius.pill,
  },
  pillLabel: { ...typography.caption, fontWeight: '500' },
});
