/*
 * Presents one document before reading: its kind, tagline and summary, a button to start or
 * continue, and its sections. The button and the rows all end in onRead with a section index, so
 * the parent needs a single way into the reader. Nothing is remembered here; the place to continue
 * from comes in as lastIndex.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { FOOTER_GAP, ScreenContainer, ScreenHeader } from '#/ui/frame';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { accentOf, type CodeDocument, CRISIS_RED, GOLD, sectionNumber } from './documents';
import { inkOf, SERIF } from './look';

interface Props {
  doc: CodeDocument;
  /** Where reading stopped; 0 when it has not begun. */
  lastIndex: number;
  /**
   * Gets the zero-based index of a section. Rows may pass any section, read or not, so the parent
   * must not assume that reading goes in order.
   */
  onRead(index: number): void;
  onBack(): void;
}

/** What a document is and what is in it, before it is read. */
export function Overview({ doc, lastIndex, onRead, onBack }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  // This `summary` belongs to the document. The row callback below takes a section's own `summary`
  // under the same name, which hides this one inside the rows.
  const { sections, tagline, summary } = doc;
  // Colours the ring around each section number directly, and the kicker and the numbers by way of
  // inkOf, which adapts it to the theme.
  const accent = accentOf(doc);
  // With lastIndex 0 the button says "Start reading" and opens section 0; with 4 it says
  // "Continue" with the number and label of the fifth section and opens index 4. Someone who
  // stopped in the very first section therefore also sees "Start reading", since 0 stands for both
  // cases. An index past the end leaves the label blank and is passed on unchanged; Reader is the
  // one that limits it. Empty taglines and summaries are left out entirely, so they leave no gap,
  // and a crisis card shows a red mark where other rows have an arrow.
  return (
    <ScreenContainer edges={['top']} homeBar style={styles.page}>
      <ScreenHeader title={doc.title} onBack={onBack} />
      <ScrollView contentContainerStyle={styles.column} showsVerticalScrollIndicator={false}>
        <Text style={[styles.kicker, { color: inkOf(accent, theme) }]}>
          {doc.role === 'foundation' ? 'THE FOUNDATION · READ FIRST' : `CHAPTER ${doc.chapter} · THE CHAPTERS`}
        </Text>
        {tagline !== '' && <Text style={styles.tagline}>{tagline}</Text>}
        {summary !== '' && <Text style={styles.summary}>{summary}</Text>}
        <Pressable
          role="button"
          onPress={() => onRead(lastIndex)}
          style={({ pressed }) => [styles.start, pressed && styles.pressed]}
        >
          <Text style={styles.startLabel}>
            {lastIndex > 0
              ? `Continue · ${sectionNumber(lastIndex)} ${sections[lastIndex]?.label ?? ''}`
              : 'Start reading'}
          </Text>
        </Pressable>
        <Text role="heading" aria-level={2} style={styles.inside}>
          {`WHAT'S INSIDE · ${sections.length} SECTIONS`}
        </Text>
        <View style={styles.list}>
          {sections.map(({ label, summary, isCrisisCard }, index) => (
            <Pressable
              // biome-ignore lint/suspicious/noArrayIndexKey: a section is its place in the document.
              key={index}
              role="button"
              onPress={() => onRead(index)}
              style={({ pressed }) => [styles.row, index > 0 && styles.laterRow, pressed && styles.pressed]}
            >
              <View style={[styles.number, { borderColor: accent }]}>
                <Text style={[styles.numberText, { color: inkOf(accent, theme) }]}>{sectionNumber(index)}</Text>
              </View>
              <View style={styles.words}>
                <Text style={styles.label} numberOfLines={2}>
                  {label}
                </Text>
                {summary !== '' && (
                  <Text style={styles.line} numberOfLines={2}>
                    {summary}
                  </Text>
                )}
              </View>
              {isCrisisCard ? (
                <Text style={styles.crisis}>!</Text>
              ) : (
                <Ionicons aria-hidden name="chevron-forward" size={18} color={theme.textMuted} />
              )}
            </Pressable>
          ))}
        </View>
      </ScrollView>
    </ScreenContainer>
  );
}

/**
 * The bottom padding adds FOOTER_GAP to the usual spacing, so the last section can be scrolled
 * further up from the bottom edge. The label on the gold button needs a dark colour in either
 * theme: the dark theme lends its background, the light one its text colour. `number` has a
 * minimum width with a fixed height, so a wider number stretches the circle instead of being cut
 * off. `laterRow` draws the dividing lines; the first row has none because the list has its own
 * border.
 */
const useStyles = themedStyles((theme) => ({
  page: { paddingHorizontal: 0 },
  column: { paddingHorizontal: spacing.lg, paddingTop: spacing.lg, paddingBottom: spacing.lg + FOOTER_GAP },
  kicker: { fontSize: 11, lineHeight: 16, fontWeight: '700', letterSpacing: 1.6 },
  tagline: {
    marginTop: 10,
    fontFamily: SERIF,
    fontSize: 20,
    lineHeight: 28,
    fontStyle: 'italic',
    color: theme.textPrimary,
  },
  summary: { ...typography.body, lineHeight: 23, marginTop: 10, color: theme.textSecondary },
  start: {
    minHeight: 52,
    justifyContent: 'center',
    marginTop: spacing.lg,
    paddingHorizontal: spacing.md,
    paddingVertical: 10,
    borderRadius: radius.md,
    backgroundColor: GOLD,
  },
  pressed: { opacity: 0.7 },
  startLabel: {
    ...typography.button,
    fontWeight: '700',
    textAlign: 'center',
    color: theme.isDark ? theme.background : theme.textPrimary,
  },
  inside: {
    marginTop: spacing.xl,
    marginBottom: 10,
    fontSize: 11,
    lineHeight: 16,
    fontWeight: '600',
    letterSpacing: 1.6,
    color: theme.textSecondary,
  },
  list: { borderWidth: 1, borderRadius: radius.md, borderColor: theme.border, backgroundColor: theme.surface },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 64,
    paddingHorizontal: 14,
    paddingVertical: 12,
  },
  laterRow: { borderTopWidth: 1, borderColor: theme.border },
  number: {
    minWidth: 34,
    height: 34,
    borderRadius: 17,
    borderWidth: 1,
    alignItems: 'center',
    justifyContent: 'center',
  },
  numberText: { fontSize: 12, fontWeight: '600', fontVariant: ['tabular-nums'] },
  words: { flex: 1, gap: 2 },
  label: { fontFamily: SERIF, fontSize: 16, lineHeight: 22, color: theme.textPrimary },
  line: { ...typography.caption, lineHeight: 17, color: theme.textSecondary },
  crisis: { minWidth: 18, textAlign: 'center', fontSize: 18, fontWeight: '700', color: CRISIS_RED },
}));
