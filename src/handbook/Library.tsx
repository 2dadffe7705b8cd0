/*
 * Lists the documents in two groups, the foundation and the chapters, below a card that leads back
 * to the last place read. The groups come from foundationOf and chaptersOf, and the same row
 * component draws both. Nothing is stored here: positions and progress come in as props, and
 * presses go out through the callbacks. Any children go to the top of the scrolled column, while
 * the crisis row stays fixed below it.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { CrisisRow } from './CrisisRow';
import {
  accentOf,
  type CodeDocument,
  chaptersOf,
  foundationOf,
  GOLD,
  percentOf,
  type ReadingPosition,
  sectionNumber,
} from './documents';
import { GroupLabel } from './GroupLabel';
import { inkOf, SERIF } from './look';

interface Props {
  docs: readonly CodeDocument[];
  /**
   * Null when there is no place to return to. It may also name a document that is not in `docs`;
   * the card is left out in both cases.
   */
  lastDoc: ReadingPosition | null;
  /** By document, from 0 to 1. */
  progress: ReadonlyMap<string, number>;
  onSelect(docId: string): void;
  /**
   * Takes no arguments, so the caller has to know the position itself; it should be the same one
   * it passes as lastDoc, or the card will announce one place and open another.
   */
  onContinue(): void;
  onCrisis(): void;
  /** Stands above the list and scrolls with it. */
  children?: ReactNode;
}

/** The handbook as a list: the last place read, the foundation, the chapters and the crisis card. */
export function Library({ docs, lastDoc, progress, onSelect, onContinue, onCrisis, children }: Props) {
  const styles = useStyles();
  // May be missing, for instance while the stored documents do not include it. Its group label is
  // then still drawn, with no row beneath.
  const foundation = foundationOf(docs);
  // Used for both groups, so they cannot drift apart. A document without an entry in `progress`
  // gets undefined, which the row accepts.
  const row = (doc: CodeDocument) => (
    <DocumentRow key={doc.id} doc={doc} progress={progress.get(doc.id)} onPress={() => onSelect(doc.id)} />
  );
  // The scroll view takes the height that the crisis row leaves over, so the row is in sight from
  // the start, however long the list is.
  return (
    <>
      <ScrollView style={styles.scroll} contentContainerStyle={styles.column} showsVerticalScrollIndicator={false}>
        {children}
        <ContinueCard docs={docs} last={lastDoc} onPress={onContinue} />
        <GroupLabel text="THE FOUNDATION" />
        {foundation && row(foundation)}
        <GroupLabel text="THE CHAPTERS" />
        {chaptersOf(docs).map(row)}
      </ScrollView>
      <CrisisRow onPress={onCrisis} />
    </>
  );
}

interface ContinueProps {
  docs: readonly CodeDocument[];
  last: ReadingPosition | null;
  onPress(): void;
}

/**
 * Shows the title of the document with the number and label of the section. If the stored index
 * lies past the end, say 12 in a document of 10 sections, there is no label, and the fallback
 * prints nothing in its place instead of "undefined".
 */
function ContinueCard({ docs, last, onPress }: ContinueProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  // Gives null without a position and undefined when the document is not in the list; the check
  // below treats both alike.
  const doc = last && docs.find(({ id }) => id === last.docId);
  if (!doc) return null;
  return (
    <Pressable role="button" onPress={onPress} style={({ pressed }) => [styles.continue, pressed && styles.pressed]}>
      <View style={styles.words}>
        <Text style={styles.kicker}>CONTINUE READING</Text>
        <Text style={styles.place}>
          {`${doc.title} · ${sectionNumber(last.index)} ${doc.sections[last.index]?.label ?? ''}`}
        </Text>
      </View>
      <Ionicons aria-hidden name="arrow-forward" size={20} color={inkOf(GOLD, theme)} />
    </Pressable>
  );
}

/**
 * The foundation is marked by a diamond, a gold border and "Start here"; other documents show
 * their chapter in the badge. The second line prefers the summary and falls back to the tagline
 * when the summary is empty.
 */
function DocumentRow({ doc, progress, onPress }: { doc: CodeDocument; progress?: number; onPress(): void }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const isFoundation = doc.role === 'foundation';
  // Used as it is for the border and the bar, but passed through inkOf with the theme where it
  // colours text.
  const accent = accentOf(doc);
  // One value serves as the width of the bar, as the number read out by a screen reader and as the
  // test for showing the bar at all, so a document that has not been begun has no empty track.
  const percent = percentOf(progress);
  return (
    <Pressable
      role="button"
      onPress={onPress}
      style={({ pressed }) => [styles.row, isFoundation && styles.foundation, pressed && styles.pressed]}
    >
      <View style={[styles.badge, { borderColor: accent }]} aria-hidden>
        <Text style={[styles.mark, { color: inkOf(accent, theme) }]} numberOfLines={1}>
          {isFoundation ? '◆' : doc.chapter}
        </Text>
      </View>
      <View style={styles.words}>
        <Text style={styles.title}>
          {doc.title}
          {isFoundation && <Text style={styles.start}>{'  Start here'}</Text>}
        </Text>
        <Text style={styles.line} numberOfLines={1}>
          {`${doc.summary || doc.tagline} · ${doc.sections.length} sections`}
        </Text>
        {percent > 0 && (
          <View role="progressbar" aria-label="Read" aria-valuenow={percent} style={styles.track}>
            <View style={[styles.fill, { width: `${percent}%`, backgroundColor: accent }]} />
          </View>
        )}
      </View>
      <Ionicons aria-hidden name="chevron-forward" size={18} color={theme.textMuted} />
    </Pressable>
  );
}

/**
 * The badge is a circle because its radius of 17 is half its side of 34. `foundation` replaces
 * just the border colour and so must follow `row` in the style array. The track hides its
 * overflow, which gives the square-ended fill the track's rounded ends.
 */
const useStyles = themedStyles((theme) => ({
  scroll: { flex: 1 },
  column: { paddingHorizontal: spacing.lg, paddingBottom: 30 },
  pressed: { opacity: 0.7 },
  continue: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 64,
    marginTop: 4,
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderWidth: 1,
    borderRadius: radius.md,
    borderColor: GOLD,
    backgroundColor: 'rgba(201,162,75,0.07)',
  },
  words: { flex: 1, gap: 3 },
  kicker: { fontSize: 11, lineHeight: 16, fontWeight: '700', letterSpacing: 1.4, color: inkOf(GOLD, theme) },
  place: { fontFamily: SERIF, fontSize: 15, lineHeight: 21, color: theme.textPrimary },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 66,
    marginBottom: 10,
    paddingHorizontal: 14,
    paddingVertical: 12,
    borderWidth: 1,
    borderRadius: radius.md,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  foundation: { borderColor: GOLD },
  badge: {
    width: 34,
    height: 34,
    borderRadius: 17,
    borderWidth: 1.5,
    alignItems: 'center',
    justifyContent: 'center',
  },
  mark: { fontFamily: SERIF, fontSize: 14, fontWeight: '600' },
  title: { fontFamily: SERIF, fontSize: 16, lineHeight: 22, fontWeight: '600', color: theme.textPrimary },
  start: { ...typography.caption, color: inkOf(GOLD, theme) },
  line: { ...typography.caption, lineHeight: 17, color: theme.textSecondary },
  track: { height: 3, marginTop: 4, borderRadius: 2, overflow: 'hidden', backgroundColor: theme.border },
  fill: { height: 3 },
}));
