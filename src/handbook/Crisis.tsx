/*
 * Shows either a menu of situations or the numbered steps of one of them, above a foot with a
 * button that dials 999. Which of the two is drawn follows from cardId alone, and the parent holds
 * it: the menu sends an id up through onChoose, and the parent passes it back down as cardId. The
 * words come from the imported CrisisContent object, so nothing here waits for a load. The foot
 * stands outside both scroll views, which keeps the call button in place however far the text is
 * scrolled.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BalancedText } from '#/platform/balancedText';
import { keyboardScroll } from '#/platform/scrolling';
import { ScreenContainer, ScreenHeader, useCrampedWindow } from '#/ui/frame';
import { openAddress } from '#/ui/links';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { type CrisisCard, CrisisContent } from './crisisContent';
import { CRISIS_RED } from './documents';
import { SERIF } from './look';

/**
 * Depends on no props or state, so it stands outside the component and stays the same function on
 * every render.
 */
const dial999 = () => openAddress('tel:999');

interface Props {
  /** Which of the cards is open; empty for the list of them. */
  cardId: string;
  /**
   * Also called with '' by the back button of an open card, so the parent must accept the empty
   * string as "no card" and not just the ids of cards.
   */
  onChoose(id: string): void;
  /**
   * Called by the back button on the menu only. From an open card, back leads to the menu first,
   * so leaving from there takes two presses.
   */
  onClose(): void;
}

/** What to do when it is happening. Needs no connection, stores nothing and asks nothing. */
export function Crisis({ cardId, onChoose, onClose }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  // The container is asked for no safe-area edges, so the top inset is put on the page by hand as
  // padding, where the plain background fills it too.
  const { top } = useSafeAreaInsets();
  // An id that matches no card gives undefined, just as '' does. Both lead to the menu, so an
  // outdated id cannot leave the screen blank.
  const card = CrisisContent.cards.find(({ id }) => id === cardId);
  // The one value `card` decides both the body and what back does, so the two cannot disagree.
  // Card has its id as key: going straight from one card to another would mount a new scroll view
  // that starts at the top, instead of keeping the old offset.
  return (
    <ScreenContainer
      edges={[]}
      homeBar
      // A plain ground: no picture behind these words.
      style={[styles.page, { paddingTop: top, backgroundColor: theme.background }]}
    >
      <ScreenHeader title={CrisisContent.title} onBack={card ? () => onChoose('') : onClose} />
      {card ? <Card key={card.id} card={card} /> : <Menu onChoose={onChoose} />}
      <View style={styles.foot}>
        <Pressable role="button" onPress={dial999} style={({ pressed }) => [styles.call, pressed && styles.pressed]}>
          <Ionicons aria-hidden name="call" size={22} color={theme.white} />
          <Text style={styles.callLabel}>{CrisisContent.call}</Text>
        </Pressable>
        <Text style={styles.silent}>{CrisisContent.silent}</Text>
      </View>
    </ScreenContainer>
  );
}

/**
 * Each row passes its card's id up and changes nothing itself. In a cramped window the rows and
 * gaps shrink, the arrows go and the introduction moves below the rows, so more situations are in
 * sight before any scrolling.
 */
function Menu({ onChoose }: { onChoose(id: string): void }) {
  const styles = useStyles();
  // The menu gives all its room to the situations.
  const isLow = useCrampedWindow();
  // Made once and placed in one of two spots: above the rows when isLow is false, below them when
  // it is true. The two conditions are opposites, so it appears exactly once.
  const intro = <Text style={styles.intro}>{CrisisContent.intro}</Text>;
  return (
    // The scroll bar stays in sight: it says that there are more situations than these.
    <ScrollView
      persistentScrollbar
      style={styles.scroll}
      contentContainerStyle={[styles.column, isLow && styles.lowColumn]}
    >
      {!isLow && intro}
      {CrisisContent.cards.map(({ id, menu }) => (
        <Pressable
          key={id}
          role="button"
          onPress={() => onChoose(id)}
          style={({ pressed }) => [styles.choice, isLow && styles.lowChoice, pressed && styles.pressed]}
        >
          <Text style={styles.choiceLabel}>{menu}</Text>
          {!isLow && <Ionicons aria-hidden name="arrow-forward" size={20} color={CRISIS_RED} />}
        </Pressable>
      ))}
      {isLow && intro}
    </ScrollView>
  );
}

/**
 * Numbers the steps from 1 and draws a dividing line above each one but the first. The text of a
 * step is also its React key, so the steps within one card must differ from each other. In a
 * cramped window only the step text gets smaller; the numbers keep their size.
 */
function Card({ card }: { card: CrisisCard }) {
  const styles = useStyles();
  const isLow = useCrampedWindow();
  return (
    <ScrollView
      {...keyboardScroll}
      style={styles.scroll}
      contentContainerStyle={styles.column}
      showsVerticalScrollIndicator={false}
    >
      <Text role="heading" aria-level={2} style={styles.heading}>
        {card.title}
      </Text>
      <View role="list">
        {card.steps.map((step, index) => (
          <View role="listitem" key={step} style={[styles.step, index > 0 && styles.laterStep]}>
            <Text style={styles.number}>{index + 1}</Text>
            <Text style={[styles.stepText, isLow && styles.lowStepText]}>{step}</Text>
          </View>
        ))}
      </View>
      <BalancedText style={styles.closing}>{CrisisContent.closing}</BalancedText>
    </ScrollView>
  );
}

/**
 * The page drops its side padding so that the line above the foot can run from edge to edge; the
 * scrolled column and the foot each bring their own. The low variants hold just what differs, so
 * they have to come after their base style in the style arrays to take effect.
 */
const useStyles = themedStyles((theme) => ({
  page: { paddingHorizontal: 0 },
  scroll: { flex: 1 },
  column: { gap: 8, paddingHorizontal: spacing.lg, paddingVertical: 10 },
  lowColumn: { gap: 6, paddingHorizontal: 12, paddingVertical: 6 },
  pressed: { opacity: 0.7 },
  intro: { ...typography.body, lineHeight: 22, marginBottom: 4, color: theme.textSecondary },
  choice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 52,
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderWidth: 1,
    borderRadius: radius.md,
    borderColor: 'rgba(228,86,110,0.4)',
    backgroundColor: 'rgba(228,86,110,0.06)',
  },
  lowChoice: { minHeight: 48, paddingHorizontal: 10, paddingVertical: 4 },
  choiceLabel: { flex: 1, fontFamily: SERIF, fontSize: 17, lineHeight: 23, color: theme.textPrimary },
  heading: { fontFamily: SERIF, fontSize: 19, lineHeight: 25, fontWeight: '600', color: theme.textPrimary },
  step: { flexDirection: 'row', gap: 10, paddingVertical: 8 },
  laterStep: { borderTopWidth: 1, borderColor: 'rgba(228,86,110,0.25)' },
  number: { minWidth: 18, fontSize: 19, lineHeight: 24, fontWeight: '700', color: CRISIS_RED },
  stepText: { ...typography.h3, flex: 1, lineHeight: 26, fontWeight: '400', color: theme.textPrimary },
  lowStepText: { fontSize: typography.button.fontSize, lineHeight: 23 },
  closing: {
    marginTop: spacing.md,
    fontFamily: SERIF,
    fontSize: 15,
    lineHeight: 23,
    fontStyle: 'italic',
    textAlign: 'center',
    color: theme.textSecondary,
  },
  foot: {
    gap: 4,
    paddingHorizontal: spacing.lg,
    paddingTop: 8,
    paddingBottom: 8,
    borderTopWidth: 1,
    borderColor: theme.border,
  },
  call: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    borderRadius: radius.md,
    backgroundColor: CRISIS_RED,
  },
  callLabel: { fontSize: 20, fontWeight: '700', color: theme.white },
  silent: { ...typography.body, lineHeight: 20, textAlign: 'center', color: theme.textSecondary },
}));
