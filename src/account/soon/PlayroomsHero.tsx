import Ionicons from '@expo/vector-icons/Ionicons';
import { useState } from 'react';
import { Image, type ImageSourcePropType, Pressable, StyleSheet, Text, View } from 'react-native';
import Svg, { LinearGradient, Rect, Stop } from 'react-native-svg';
import bdsm from '#/assets/images/playrooms/playroom-bdsm.jpg';
import content from '#/assets/images/playrooms/playroom-cont.jpg';
import fantasy from '#/assets/images/playrooms/playroom-fant.jpg';
import photo from '#/assets/images/playrooms/playroom-photo.jpg';
import play from '#/assets/images/playrooms/playroom-play.jpg';
import { type TextKey, useT } from '#/i18n';
import { colors, radius, typography } from '#/ui/theme';
import { usePictureColors } from './pictureColors';

interface RoomKind {
  k: string;
  label: string;
  /** Missing where the label is the same in every language. */
  labelKey?: TextKey;
  /** Pounds for an hour. */
  price: number;
  img: ImageSourcePropType;
}

const FIRST_KIND: RoomKind = { k: 'bdsm', label: 'BDSM', price: 45, img: bdsm };

const ROOM_KINDS: readonly RoomKind[] = [
  FIRST_KIND,
  { k: 'play', label: 'Playroom', labelKey: 'playroomsDemo.kind_playroom', price: 35, img: play },
  { k: 'fant', label: 'Fantasy room', labelKey: 'playroomsDemo.kind_fantasy', price: 40, img: fantasy },
  { k: 'cont', label: 'Content studio', labelKey: 'playroomsDemo.kind_content', price: 30, img: content },
  { k: 'photo', label: 'Photo studio', labelKey: 'playroomsDemo.kind_photo', price: 55, img: photo },
];

/** A room with its price, and the kinds of room to choose from. */
export function PlayroomsHero() {
  const t = useT();
  const { surface, border, accent, tint } = usePictureColors();
  const [shown, setShown] = useState(FIRST_KIND);
  const [size, setSize] = useState({ width: 0, height: 0 });

  return (
    <View style={styles.hero}>
      <View style={[styles.card, { backgroundColor: surface, borderColor: border }]}>
        <View
          style={styles.photo}
          onLayout={({ nativeEvent: { layout } }) => setSize({ width: layout.width, height: layout.height })}
        >
          {size.width > 0 && <Image source={shown.img} style={size} resizeMode="cover" fadeDuration={0} />}
          <Shade />
          <View style={[styles.tag, styles.place]}>
            <Ionicons name="location-outline" size={13} color={colors.white} />
            <Text allowFontScaling={false} style={styles.placeLabel}>
              {t('playroomsDemo.coming_cities')}
            </Text>
          </View>
          <View style={[styles.tag, styles.price]}>
            <Text allowFontScaling={false} style={styles.amount}>
              {`${t('playroomsDemo.from')} £${shown.price}`}
              <Text allowFontScaling={false} style={styles.unit}>{` ${t('playroomsDemo.per_hr')}`}</Text>
            </Text>
          </View>
        </View>
      </View>
      <View style={styles.kinds} role="radiogroup">
        {ROOM_KINDS.map((kind) => {
          const isShown = kind === shown;
          return (
            <Pressable
              key={kind.k}
              role="radio"
              aria-checked={isShown}
              onPress={() => setShown(kind)}
              hitSlop={{ top: 3, bottom: 3 }}
              style={({ pressed }) => [
                styles.kind,
                isShown ? { backgroundColor: tint, borderColor: 'transparent' } : { borderColor: border },
                pressed && styles.pressed,
              ]}
            >
              <Text style={[styles.kindLabel, { color: isShown ? accent : colors.textSecondary }]}>
                {kind.labelKey ? t(kind.labelKey) : kind.label}
              </Text>
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

/** Keeps the words on the photo readable. */
const Shade = () => (
  <Svg style={[StyleSheet.absoluteFill]} width="100%" height="100%" aria-hidden>
    <LinearGradient id="shade" x1="0%" y1="0%" x2="0%" y2="100%">
      <Stop offset="0" stopColor="#000000" stopOpacity={0.25} />
      <Stop offset="0.4" stopColor="#000000" stopOpacity={0} />
      <Stop offset="1" stopColor="#000000" stopOpacity={0.35} />
    </LinearGradient>
    <Rect width="100%" height="100%" fill="url(#shade)" />
  </Svg>
);

const styles = StyleSheet.create({
  hero: { gap: 14 },
  card: { padding: 8, borderRadius: radius.lg, borderWidth: StyleSheet.hairlineWidth },
  photo: { height: 150, borderRadius: 14, overflow: 'hidden', backgroundColor: '#12080c' },
  tag: { position: 'absolute', backgroundColor: 'rgba(0, 0, 0, 0.55)' },
  place: {
    top: 10,
    left: 10,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: radius.pill,
  },
  placeLabel: { ...typography.caption, color: colors.white },
  price: { right: 10, bottom: 10, paddingHorizontal: 12, paddingVertical: 6, borderRadius: 10 },
  amount: { ...typography.button, fontWeight: '700', color: colors.white },
  unit: { ...typography.caption, color: 'rgba(255, 255, 255, 0.8)' },
  kinds: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 8 },
  kind: {
    width: 96,
    minHeight: 42,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
    paddingVertical: 6,
    borderRadius: radius.pill,
    borderWidth: 1,
  },
  kindLabel: { ...typography.caption, fontWeight: '500', textAlign: 'center' },
  pressed: { opacity: 0.7 },
});
