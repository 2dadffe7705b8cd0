import { createContext, type ReactNode, useContext, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { Pressable, Text, View } from 'react-native';
import { detectNumbers, type LookupVerdict } from '#/caveo/lookup';
import { onAppActive } from '#/platform/appState';
import { typography } from '#/ui/theme';
import { TileContext } from '../../seams/tileSeams';
import { CheckIcon, ChevronIcon, WarnTriangleIcon } from '../../ui/icons';
import { themedStyles, useTheme } from '../../ui/ThemeProvider';
import { type MessagesKey, useT } from '../../ui/text';
import { radius, tokens } from '../../ui/tokens';
import { createVerdicts, type Verdicts } from './verdicts';

const VerdictContext = createContext<Verdicts | null>(null);

/** One set of answers for one conversation. */
export function CaveoProvider({ children }: { children: ReactNode }) {
  const { lookupAppKey } = useContext(TileContext);
  const [verdicts] = useState(() => createVerdicts({ appKey: () => lookupAppKey }));
  useEffect(() => verdicts.close, [verdicts]);
  useEffect(() => onAppActive((isActive) => isActive && verdicts.renew()), [verdicts]);
  return <VerdictContext value={verdicts}>{children}</VerdictContext>;
}

interface Props {
  text: string;
  /** The text is the user's own: it stands on the right. */
  out: boolean;
}

/** What the client reports say of each phone number in a text. A warning is as wide as the thread. */
export function PhoneVerdict({ text, out }: Props) {
  const verdicts = useContext(VerdictContext);
  const numbers = numbersIn(text);
  return verdicts && numbers.length > 0 ? <Lines verdicts={verdicts} numbers={numbers} out={out} /> : null;
}

interface Found {
  e164: string;
  /** As it stands in the text. */
  written: string;
}

const numbersIn = (text: string): Found[] =>
  detectNumbers(text).map(({ e164, startsAt, endsAt }) => ({ e164, written: text.slice(startsAt, endsAt).trim() }));

interface LinesProps extends Pick<Props, 'out'> {
  verdicts: Verdicts;
  numbers: readonly Found[];
}

function Lines({ verdicts, numbers, out }: LinesProps) {
  const styles = useStyles();
  const asked = useRef('');
  useEffect(() => {
    const wanted = numbers.map(({ e164 }) => e164);
    if (asked.current === wanted.join()) return;
    asked.current = wanted.join();
    verdicts.request(wanted);
  }, [verdicts, numbers]);
  return (
    <View style={styles.lines}>
      {numbers.map(({ e164, written }) => (
        <Line
          key={e164}
          verdicts={verdicts}
          number={e164}
          out={out}
          written={numbers.length > 1 ? written : undefined}
        />
      ))}
    </View>
  );
}

interface LineProps extends Pick<Props, 'out'> {
  verdicts: Verdicts;
  number: string;
  /** Tells which of several numbers is meant. */
  written?: string;
}

function Line({ verdicts, number, out, written }: LineProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const entry = useSyncExternalStore(verdicts.subscribe, () => verdicts.get(number));
  if (entry?.status !== 'done') return null;
  if (entry.verdict.flagged) return <Warning number={number} written={written} verdict={entry.verdict} />;
  return (
    <View style={[styles.clear, out && styles.ownClear]}>
      <CheckIcon color={theme.muted} size={12} />
      <Text style={styles.clearText}>
        {written && `${written} · `}
        {t('messages.phoneVerdict.no_reports_on_this_number')}
      </Text>
    </View>
  );
}

const SHOWN_CATEGORIES = 3;

interface WarningProps extends Pick<LineProps, 'number' | 'written'> {
  verdict: LookupVerdict;
}

function Warning({ number, written, verdict: { count, categories } }: WarningProps) {
  const styles = useStyles();
  const t = useT();
  const { onSeeCaveoReports } = useContext(TileContext);
  const names = categories.map((category) => t(`messages.phoneVerdict.cat_${category}` as MessagesKey));
  const more = names.length - SHOWN_CATEGORIES;
  return (
    <Pressable
      role={onSeeCaveoReports ? 'button' : undefined}
      disabled={!onSeeCaveoReports}
      onPress={() => onSeeCaveoReports?.(number)}
      style={({ pressed }) => [styles.warning, pressed && styles.pressed]}
    >
      {written && <Text style={styles.categories}>{written}</Text>}
      <View style={styles.head}>
        <View style={styles.title}>
          <WarnTriangleIcon color={tokens.color.rose} size={14} />
          <Text style={styles.count}>{t('messages.phoneVerdict.reports_on_number', { count })}</Text>
        </View>
        {onSeeCaveoReports && (
          <View style={styles.see}>
            <Text style={styles.seeText}>{t('messages.phoneVerdict.see_the_reports')}</Text>
            <ChevronIcon color={tokens.color.rose} size={11} />
          </View>
        )}
      </View>
      {names.length > 0 && (
        <Text style={styles.categories}>
          {names.slice(0, SHOWN_CATEGORIES).join(', ')}
          {more > 0 && t('messages.phoneVerdict.plus_more', { count: more })}
        </Text>
      )}
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  lines: { gap: 5 },
  clear: { flexDirection: 'row', alignItems: 'center', gap: 5, paddingVertical: 4 },
  ownClear: { alignSelf: 'flex-end' },
  clearText: { flexShrink: 1, ...typography.caption, lineHeight: 17, color: theme.muted },
  warning: {
    minHeight: 48,
    justifyContent: 'center',
    gap: 3,
    marginTop: 5,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: radius.card,
    borderWidth: 1,
    borderColor: tokens.color.roseBorder,
    backgroundColor: tokens.color.roseBg,
  },
  pressed: { opacity: 0.7 },
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 6 },
  title: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 6 },
  count: { flexShrink: 1, ...typography.small, fontWeight: '600', lineHeight: 19, color: theme.text },
  see: { flexDirection: 'row', alignItems: 'center', gap: 2, marginLeft: 'auto' },
  seeText: { ...typography.caption, fontWeight: '600', lineHeight: 17, color: tokens.color.rose },
  categories: { ...typography.caption, lineHeight: 17, color: theme.textSecondary },
}));
