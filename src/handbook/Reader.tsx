/*
 * Shows one section of a document at a time and lets the reader move by the previous and next
 * buttons or by the contents sheet. Everything hangs on the `index` state: a change scrolls the
 * text to the top, stores the new position, marks the section as read and moves the progress bar.
 * The set of read sections comes back from the store after each mark and goes on to the contents
 * sheet. Moves go through goTo, which keeps the index within the document.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { ignoreFailure, inBackground } from '#/base/inBackground';
import { keyboardScroll } from '#/platform/scrolling';
import { ScreenContainer, ScreenHeader } from '#/ui/frame';
import { useFocusOnChange } from '#/ui/reader';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { CodeMarkdown } from './CodeMarkdown';
import { ContentsSheet } from './ContentsSheet';
import { accentOf, type CodeDocument, type CodeSection, GOLD } from './documents';
import { inkOf, SERIF } from './look';
import { markRead, setPosition } from './readingStore';
import { SavedNote } from './SavedNote';

interface Props {
  doc: CodeDocument;
  uid: string;
  /**
   * May lie outside the document, for example when a stored position is older than a shortened
   * text; it is limited on mount.
   */
  startIndex: number;
  /**
   * Only the starting value. A later change of this prop is not taken up, since the answers from
   * markRead replace the set from then on.
   */
  initialRead: ReadonlySet<number>;
  onExit(): void;
}

/** One document, a section at a time. Each section that is shown is the reader's place from then on, and read. */
export function Reader({ doc, uid, startIndex, initialRead, onExit }: Props) {
  const styles = useStyles();
  const { sections } = doc;
  // Limits the start to the existing sections: with 5 of them, 7 becomes 4 and -1 becomes 0. With
  // none, the upper limit of -1 is lifted to 0, and `section` below is undefined. This runs on
  // mount only, so showing another document or start needs a fresh mount, such as by a key.
  const [index, setIndex] = useState(() => Math.max(0, Math.min(startIndex, sections.length - 1)));
  const [read, setRead] = useState(initialRead);
  const [isContentsOpen, setContentsOpen] = useState(false);
  const body = useRef<ScrollView>(null);
  const section = sections[index];

  // Ignores a target without a section instead of moving to the nearest one, so a call with -1 or
  // with the length of the list changes nothing.
  const goTo = (target: number) => {
    if (sections[target]) setIndex(target);
  };

  // The scroll view stays mounted from section to section and would keep its offset, opening the
  // next text halfway down. A layout effect resets it before the new section is painted, so there
  // is no visible jump.
  useLayoutEffect(() => body.current?.scrollTo({ y: 0, animated: false }), [index]);

  // A plain boolean for the effect below: depending on `section` itself would store everything
  // again whenever the same document arrived as a new object.
  const isShown = section !== undefined;
  useEffect(() => {
    // A document without sections must not store a position or mark section 0 as read.
    if (!isShown) return;
    // Not awaited: the section is readable at once, whether or not the position has been stored.
    inBackground(setPosition(uid, doc.id, index));
    // The store answers with the set of read sections, which replaces the one held here. If
    // marking fails, the old set stays and reading goes on.
    markRead(uid, doc.id, index).then(setRead, ignoreFailure);
  }, [uid, doc.id, index, isShown]);

  // The bar shows the place in the document, not how much has been read: section 3 of 8 gives
  // 37.5%, and the last one gives 100% even when reached directly from the contents. SavedNote has
  // the index as its key, so it starts afresh with each section.
  return (
    <ScreenContainer style={styles.page}>
      <ScreenHeader title={doc.role === 'foundation' ? 'The Basics' : doc.title} onBack={onExit} />
      <View style={styles.track}>
        <View style={[styles.fill, { width: `${isShown ? (100 * (index + 1)) / sections.length : 0}%` }]} />
      </View>
      <View style={styles.middle}>
        <ScrollView
          {...keyboardScroll}
          ref={body}
          style={styles.middle}
          contentContainerStyle={styles.column}
          showsVerticalScrollIndicator={false}
        >
          {section && <SectionText section={section} accent={accentOf(doc)} />}
        </ScrollView>
        {isShown && <SavedNote key={index} />}
      </View>
      <View style={styles.bar}>
        <Step label="‹ Previous" isOff={!sections[index - 1]} onPress={() => goTo(index - 1)} />
        <Pressable
          role="button"
          aria-label="Contents"
          onPress={() => setContentsOpen(true)}
          style={({ pressed }) => [styles.contents, pressed && styles.pressed]}
        >
          <Ionicons aria-hidden name="list" size={24} color={GOLD} />
        </Pressable>
        <Step label="Next ›" isNext isOff={!sections[index + 1]} onPress={() => goTo(index + 1)} />
      </View>
      <ContentsSheet
        isOpen={isContentsOpen}
        doc={doc}
        current={index}
        read={read}
        onClose={() => setContentsOpen(false)}
        onChoose={(target) => {
          // Both updates land in one render, so the sheet closes as the section changes. Choosing
          // the section that is already open just closes the sheet: the index stays the same, and
          // nothing is scrolled or stored again.
          setContentsOpen(false);
          goTo(target);
        }}
      />
    </ScreenContainer>
  );
}

function SectionText({ section, accent }: { section: CodeSection; accent: string }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { label, heading, body, placeholder } = section;
  // This component has no key and stays mounted between sections, so the hook sees `section`
  // change from one value to the next. Its ref goes on the heading.
  const title = useFocusOnChange(section);
  // A placeholder section shows the notice whatever its body holds; the body is not drawn.
  return (
    <>
      <Text style={[styles.kicker, { color: inkOf(accent, theme) }]}>{label.toUpperCase()}</Text>
      <Text ref={title} role="heading" aria-level={2} style={styles.heading}>
        {heading}
      </Text>
      {placeholder ? (
        <View style={styles.soon}>
          <Text style={styles.soonText}>This section is coming soon. The rest of the document is ready to read.</Text>
        </View>
      ) : (
        <CodeMarkdown body={body} accent={accent} />
      )}
    </>
  );
}

interface StepProps {
  label: string;
  isNext?: boolean;
  /**
   * The caller sets this when there is no section on that side, which happens at both ends at once
   * in a document of one section.
   */
  isOff: boolean;
  onPress(): void;
}

/**
 * Draws both buttons; isNext adds the gold emphasis. When the button is off, the muted label
 * colour replaces the gold one, the whole button is dimmed and presses are disabled.
 */
function Step({ label, isNext = false, isOff, onPress }: StepProps) {
  const styles = useStyles();
  return (
    <Pressable
      role="button"
      disabled={isOff}
      onPress={onPress}
      style={({ pressed }) => [styles.step, isNext && styles.next, isOff && styles.off, pressed && styles.pressed]}
    >
      <Text style={[styles.stepLabel, isNext && !isOff && styles.nextLabel, isOff && styles.offLabel]}>{label}</Text>
    </Pressable>
  );
}

/**
 * `middle` is used for both the outer view and the scroll view inside it, so together they fill
 * the height between the track and the bar, and the bar stays at the bottom even under a short
 * section.
 */
const useStyles = themedStyles((theme) => ({
  page: { paddingHorizontal: 0 },
  track: { height: 3, backgroundColor: theme.border },
  fill: { height: 3, backgroundColor: GOLD },
  middle: { flex: 1 },
  column: { paddingHorizontal: spacing.lg, paddingTop: spacing.lg, paddingBottom: spacing.xxl },
  kicker: { fontSize: 11, lineHeight: 16, fontWeight: '700', letterSpacing: 1.6 },
  heading: {
    marginTop: 8,
    marginBottom: spacing.md,
    fontFamily: SERIF,
    fontSize: 26,
    lineHeight: 33,
    fontWeight: '600',
    color: theme.textPrimary,
  },
  soon: {
    padding: spacing.md,
    borderWidth: 1,
    borderRadius: radius.md,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  soonText: { fontSize: 14.5, lineHeight: 23, fontStyle: 'italic', color: theme.textSecondary },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 16,
    paddingVertical: 10,
    borderTopWidth: 1,
    borderColor: theme.border,
  },
  contents: { width: 52, minHeight: 48, alignItems: 'center', justifyContent: 'center' },
  step: {
    flex: 1,
    minHeight: 48,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderWidth: 1,
    borderRadius: radius.md,
    borderColor: theme.border,
  },
  next: { borderColor: GOLD },
  pressed: { opacity: 0.6 },
  off: { opacity: 0.4 },
  stepLabel: { ...typography.bodyBold, color: theme.textPrimary },
  nextLabel: { color: inkOf(GOLD, theme) },
  offLabel: { color: theme.textMuted },
}));
