import { StyleSheet, View } from 'react-native';
import { type TextKey, useT } from '#/i18n';
import { accentTint } from '#/ui/frame';
import { radius } from '#/ui/theme';
import { PicturePerson, PicturePill } from './Picture';
import { usePictureColors } from './pictureColors';

interface DemoArrangement {
  key: string;
  name: string;
  avatar: string;
  terms: readonly TextKey[];
}

/** The last one lies in front. */
const DEMO_ARRANGEMENTS: readonly DemoArrangement[] = [
  { key: 'tobin', name: 'Tobin', avatar: '#4b7fd6', terms: ['arrangementsDemo.dinner', 'arrangementsDemo.weekends'] },
  { key: 'elio', name: 'Elio', avatar: '#2f8f8f', terms: ['arrangementsDemo.travel', 'arrangementsDemo.monthly'] },
  {
    key: 'rhea',
    name: 'Rhea',
    avatar: '#ff8fb1',
    terms: ['arrangementsDemo.dinner_2wk', 'arrangementsDemo.no_overnight', 'arrangementsDemo.set_price'],
  },
];

/** How strongly the cards are drawn, from the front one on. */
const FADES = [1, 0.8, 0.55];

/** A picture of three members' cards, fanned out behind one another. */
export function ArrangementsHero() {
  const t = useT();
  const { ground, surface, border, accent } = usePictureColors();
  return (
    <View aria-hidden style={styles.deck}>
      {DEMO_ARRANGEMENTS.map(({ key, name, avatar, terms }, index) => {
        const depth = DEMO_ARRANGEMENTS.length - 1 - index;
        return (
          // The page's colour under a faded card keeps the ones behind it from showing through.
          <View
            key={key}
            style={[
              styles.place,
              { backgroundColor: ground },
              depth === 1 && styles.second,
              depth === 2 && styles.third,
            ]}
          >
            <View
              style={[
                styles.card,
                { backgroundColor: surface, borderColor: depth === 0 ? accentTint(accent, '80') : border },
                { opacity: FADES[depth] },
              ]}
            >
              <PicturePerson name={name} color={avatar} line={`${t('arrangementsDemo.verified')} · 2 mi`} />
              <View style={styles.terms}>
                {terms.map((term) => (
                  <PicturePill key={term} label={t(term)} />
                ))}
              </View>
            </View>
          </View>
        );
      })}
    </View>
  );
}

const behind = { position: 'absolute', top: 58, left: 8, right: 8, transformOrigin: 'top' } as const;

const styles = StyleSheet.create({
  // The front card sets the height, since its terms take two lines in some languages.
  deck: { minHeight: 176, marginTop: -12, paddingTop: 58, paddingHorizontal: 8 },
  place: { borderRadius: radius.lg, boxShadow: '0 14px 28px rgba(0, 0, 0, 0.45)' },
  card: { gap: 12, padding: 16, borderRadius: radius.lg, borderWidth: StyleSheet.hairlineWidth },
  second: { ...behind, transform: [{ translateY: -20 }, { scale: 0.93 }] },
  third: { ...behind, transform: [{ translateY: -40 }, { scale: 0.86 }] },
  terms: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
});
