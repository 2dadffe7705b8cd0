import { createContext, type ReactNode, useContext, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { Pressable, Text, View } from 'react-native';
import { detectNumbers, type LookupVerdict } from '#/caveo/lookup';
import { TileContext } from '../../host/tileSeams';
import { CheckIcon, ChevronIcon, WarnTriangleIcon } from '../../ui/icons';
import { themedStyles, useTheme } from '../../ui/ThemeProvider';
import { type MessagesKey, useT } from '../../ui/text';
import { tokens } from '../../ui/tokens';
import { createVerdicts, type Verdicts } from './verdicts';

const VerdictContext = createContext<Verdicts | null>(null);

/** One set of answers for one conversation. */
export function VerdictProvider({ children }: { children: ReactNode }) {
  const { lookupAppKey } = useContext(TileContext);
  const [verdicts] = useState(() => createVerdicts({ appKey: () => lookupAppKey }));
  useEffect(() => verdicts.close, [verdicts]);
  return <VerdictContext value={verdicts}>{children}</VerdictContext>;
}

/** What the client reports say of each phone number in a text. */
export function PhoneVerdict({ text }: { text: string }) {
  const verdicts = useContext(VerdictContext);
  // Most texts hold no number: they ask nothing and listen to nothing.
  const numbers = /\d.*\d.*\d/s.test(text) ? numbersIn(text) : [];
  return verdicts && numbers.length > 0 ? <Lines verdicts={verdicts} numbers={numbers} /> : null;
}

function numbersIn(text: string): string[] {
  try {
    return detectNumbers(text).map(({ e164 }) => e164);
  } catch {
    // A text made to exhaust the search.
    return [];
  }
}

function Lines({ verdicts, numbers }: { verdicts: Verdicts; numbers: readonly string[] }) {
  const styles = useStyles();
  const asked = useRef('');
  useEffect(() => {
    if (asked.current === numbers.join()) return;
    asked.current = numbers.join();
    verdicts.request(numbers);
  }, [verdicts, numbers]);
  return (
    <View style={styles.lines}>
      {numbers.map((number) => (
        <Line key={number} verdicts={verdicts} number={number} />
      ))}
    </View>
  );
}

function Line({ verdicts, number }: { verdicts: Verdicts; number: string }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const entry = useSyncExternalStore(verdicts.subscribe, () => verdicts.get(number));
  if (entry?.status !== 'done') return null;
  if (entry.verdict.flagged) return <Warning number={number} verdict={entry.verdict} />;
  return (
    <View style={styles.clear}>
      <CheckIcon color={theme.muted} size={12} />
      <Text style={styles.clearText}>{t('messages.phoneVerdict.no_reports_on_this_number')}</Text>
    </View>
  );
}

const SHOWN_CATEGORIES = 3;

function Warning({ number, verdict: { count, categories } }: { number: string; verdict: LookupVerdict }) {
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
      <View style={styles.head}>
        <WarnTriangleIcon color={tokens.color.rose} size={14} />
        <Text style={styles.count}>{t('messages.phoneVerdict.reports_on_number', { count })}</Text>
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
  clear: { flexDirection: 'row', alignItems: 'center', gap: 5, paddingTop: 4 },
  clearText: { fontSize: 11.5, lineHeight: 17, color: theme.muted },
  warning: {
    minHeight: 48,
    justifyContent: 'center',
    gap: 3,
    marginTop: 5,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: tokens.color.roseBorder,
    backgroundColor: tokens.color.roseBg,
  },
  pressed: { opacity: 0.7 },
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 6 },
  count: { flexShrink: 1, fontSize: 13, lineHeight: 19, fontWeight: '600', color: theme.text },
  see: { flexDirection: 'row', alignItems: 'center', gap: 2, marginLeft: 'auto' },
  seeText: { fontSize: 12, lineHeight: 17, fontWeight: '600', color: tokens.color.rose },
  categories: { fontSize: 12, lineHeight: 17, color: theme.textSecondary },
}));
