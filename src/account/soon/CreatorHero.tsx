import Ionicons from '@expo/vector-icons/Ionicons';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { LinearGradient, RadialGradient, Rect, Stop } from 'react-native-svg';
import { useT } from '#/i18n';
import type { IconName } from '#/ui/frame';
import { colors, radius, typography } from '#/ui/theme';
import { PicturePerson, PicturePill } from './Picture';
import { usePictureColors } from './pictureColors';

/** A picture of a locked post with its prices. */
export function CreatorHero() {
  const t = useT();
  const { surface, border, accent } = usePictureColors();
  return (
    <View aria-hidden style={[styles.card, { backgroundColor: surface, borderColor: border }]}>
      <PicturePerson name="sela" color="#a78bfa" line={`${t('creatorDemo.subscribers')} · 312`}>
        <PicturePill icon="lock-closed" label={t('creatorDemo.locked')} />
      </PicturePerson>
      <View style={styles.media}>
        <HiddenMedia />
        <Ionicons name="lock-closed" size={24} color={colors.white} />
        <Text allowFontScaling={false} style={styles.unlock}>{`${t('creatorDemo.unlock')} · £6`}</Text>
        <Text allowFontScaling={false} style={styles.subscribe}>{`${t('creatorDemo.or_subscribe')} · £12/mo`}</Text>
      </View>
      <View style={styles.foot}>
        <Count icon="heart-outline" label="1.2k" color={colors.textMuted} />
        <Count icon="play" label="0:42" color={colors.textMuted} />
        <View style={styles.space} />
        <Count icon="cash-outline" label={t('creatorDemo.tip')} color={accent} />
      </View>
    </View>
  );
}

const Count = ({ icon, label, color }: { icon: IconName; label: string; color: string }) => (
  <View style={styles.count}>
    <Ionicons name={icon} size={15} color={color} />
    <Text allowFontScaling={false} style={[styles.countLabel, { color }]}>
      {label}
    </Text>
  </View>
);

const GLOWS = [
  { id: 'violet', color: '#a78bfa', x: '30%', y: '40%', strength: 0.45 },
  { id: 'teal', color: '#2fd1c4', x: '72%', y: '72%', strength: 0.35 },
];

const HiddenMedia = () => (
  <Svg style={[StyleSheet.absoluteFill]} width="100%" height="100%">
    <LinearGradient id="dusk" x1="0%" y1="0%" x2="100%" y2="100%">
      <Stop offset="0" stopColor="#2b1d4d" />
      <Stop offset="0.45" stopColor="#4a2a7a" />
      <Stop offset="1" stopColor="#1d1f4a" />
    </LinearGradient>
    {GLOWS.map(({ id, color, x, y, strength }) => (
      <RadialGradient key={id} id={id} cx={x} cy={y} r="45%">
        <Stop offset="0" stopColor={color} stopOpacity={strength} />
        <Stop offset="1" stopColor={color} stopOpacity={0} />
      </RadialGradient>
    ))}
    {['dusk', ...GLOWS.map(({ id }) => id)].map((id) => (
      <Rect key={id} width="100%" height="100%" fill={`url(#${id})`} />
    ))}
  </Svg>
);

const styles = StyleSheet.create({
  card: { gap: 12, padding: 14, borderRadius: radius.lg, borderWidth: StyleSheet.hairlineWidth },
  media: { height: 138, alignItems: 'center', justifyContent: 'center', gap: 4, borderRadius: 14, overflow: 'hidden' },
  unlock: { marginTop: 4, ...typography.button, fontWeight: '700', color: colors.white },
  subscribe: { ...typography.caption, color: 'rgba(255, 255, 255, 0.75)' },
  foot: { flexDirection: 'row', alignItems: 'center', gap: 16 },
  space: { flex: 1 },
  count: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  countLabel: { ...typography.small, fontWeight: '500' },
});
