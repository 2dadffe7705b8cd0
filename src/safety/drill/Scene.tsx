import Ionicons from '@expo/vector-icons/Ionicons';
import { Fragment, type ReactNode } from 'react';
import { Text, useWindowDimensions, View } from 'react-native';
import { type TextKey, useLanguage, useT } from '#/i18n';
import { accentTint, type IconName, useCrampedWindow } from '#/ui/frame';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { languageName } from '../languageName';
import { AnswerTile } from '../parts/AnswerTile';
import { EqualRow } from '../parts/EqualRow';
import { WordToSay } from '../parts/WordToSay';
import { DrawnPhone } from './DrawnPhone';
import { HoldTheBar, HoldTheRing } from './Holds';

/** What one step of the rehearsal shows; `onDone` tells that the user has done what it asks for. */
export function Scene({ step, onDone }: { step: number; onDone: () => void }) {
  const t = useT();
  switch (step) {
    case 0:
      return (
        <Chain>
          <PhoneSign icon="time" />
          <Sign icon="close" isDanger />
          <PhoneSign icon="people" />
        </Chain>
      );
    case 1:
      return <HoldTheRing onHold={onDone} />;
    case 2:
      return <HoldTheBar onHold={onDone} />;
    case 3:
      return <Answers onChoose={onDone} />;
    case 4:
      return <Words />;
    default:
      return (
        <>
          <Chain>
            <PhoneSign icon="call" />
            <Big text="999" />
            <Sign icon="ear" />
          </Chain>
          <Chain>
            <PhoneSign icon="power" />
            <Big text={t('drill.times_five')} />
            <Sign icon="warning" isDanger />
          </Chain>
        </>
      );
  }
}

/** Figures and arrows are part of a picture, whose signs do not grow either. */
const LARGEST_SIGN = 1.2;

/** Signs in a row, each leading to the next. */
function Chain({ children }: { children: ReactNode[] }) {
  const styles = useStyles();
  return (
    <View style={styles.chain}>
      {children.map((sign, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the signs of a scene never change.
        <Fragment key={index}>
          {index > 0 && (
            <Text style={styles.arrow} maxFontSizeMultiplier={LARGEST_SIGN}>
              →
            </Text>
          )}
          {sign}
        </Fragment>
      ))}
    </View>
  );
}

function Sign({ icon, isDanger = false }: { icon: IconName; isDanger?: boolean }) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={[styles.sign, isDanger && styles.danger]}>
      <Ionicons aria-hidden name={icon} size={32} color={isDanger ? theme.dangerInk : theme.accent} />
    </View>
  );
}

/** A sign on the screen of a phone. */
function PhoneSign({ icon }: { icon: IconName }) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.phone}>
      <View style={styles.speaker} />
      <View style={styles.screen}>
        <Ionicons aria-hidden name={icon} size={32} color={theme.accent} />
      </View>
    </View>
  );
}

/** Chains below one another are in line, whatever stands between their signs. */
const WIDTH_OF_999 = 62;

function Big({ text }: { text: string }) {
  const styles = useStyles();
  const minWidth = WIDTH_OF_999 * Math.min(useWindowDimensions().fontScale, LARGEST_SIGN);
  return (
    <Text style={[styles.big, { minWidth }]} maxFontSizeMultiplier={LARGEST_SIGN}>
      {text}
    </Text>
  );
}

const ANSWERS: [icon: IconName, label: TextKey][] = [
  ['call', 'panic.call'],
  ['navigate', 'panic.directions'],
  ['walk', 'panic.im_going'],
];

function Answers({ onChoose }: { onChoose: () => void }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const isCramped = useCrampedWindow();
  // Large letters put the answers one below the other, and those need the whole of a low phone.
  const hidesCaller = useWindowDimensions().fontScale > 1 && isCramped;
  return (
    <DrawnPhone isWide isRed>
      {hidesCaller ? (
        <View style={styles.fill} />
      ) : (
        <View style={styles.caller}>
          <Ionicons aria-hidden name="person" size={40} color={theme.dangerInk} />
          <View style={styles.callerSign}>
            <Ionicons aria-hidden name="warning" size={16} color={theme.danger} />
          </View>
        </View>
      )}
      <EqualRow>
        {ANSWERS.map(([icon, label]) => (
          <AnswerTile isSmall key={label} icon={icon} label={t(label)} onPress={onChoose} />
        ))}
      </EqualRow>
    </DrawnPhone>
  );
}

function Words() {
  const styles = useStyles();
  const { lang, t } = useLanguage();
  const rows: [word: string, hint: string][] = [
    [t('drill.word_police'), t('drill.say_police')],
    [t('drill.word_help'), t('drill.say_help')],
    [languageName(lang), t('drill.your_language')],
  ];
  return (
    <>
      <Chain>
        <PhoneSign icon="call" />
        <Big text="999" />
      </Chain>
      <View style={styles.wide}>
        {rows.map(([word, hint]) => (
          <WordToSay key={hint} word={word} hint={hint} />
        ))}
      </View>
    </>
  );
}

const useStyles = themedStyles((theme) => ({
  chain: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'center', gap: spacing.sm },
  arrow: { ...typography.h2, fontWeight: '400', color: theme.textMuted },
  sign: {
    width: 66,
    height: 66,
    borderRadius: 33,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: accentTint(theme.accent),
  },
  danger: { backgroundColor: theme.danger },
  phone: {
    width: 64,
    height: 100,
    gap: 5,
    padding: 5,
    borderWidth: 3,
    borderRadius: 16,
    borderColor: theme.textSecondary,
    backgroundColor: theme.surface,
  },
  speaker: { alignSelf: 'center', width: 20, height: 4, borderRadius: 2, backgroundColor: theme.textSecondary },
  screen: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 9,
    backgroundColor: accentTint(theme.accent),
  },
  fill: { flexGrow: 1 },
  caller: {
    width: 72,
    height: 72,
    marginVertical: 'auto',
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 36,
    backgroundColor: 'rgba(0,0,0,0.32)',
  },
  callerSign: {
    position: 'absolute',
    right: -4,
    bottom: -4,
    width: 30,
    height: 30,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 15,
    backgroundColor: theme.dangerInk,
  },
  big: { fontSize: 36, fontWeight: '800', textAlign: 'center', color: theme.textPrimary },
  wide: { alignSelf: 'stretch' },
}));
