import { type ReactNode, useRef } from 'react';
import { type Animated, Pressable, type StyleProp, type View, type ViewStyle } from 'react-native';
import { useT } from '#/i18n';
import { useSaid, useTakesFocus } from '#/ui/reader';
import { readerAction } from '../readerAction';
import { useHold } from './useHold';

interface Props {
  /** Without one, a screen reader reads out the words on it. */
  label?: string;
  /** Runs once when a hold completes. What it returns is waited for before any page opens by itself. */
  onHold: () => unknown;
  disabled?: boolean;
  /**
   * The hold ends or clears something: a finger that slides off lets go, and so does a screen reader's second click. These
   * words are said then.
   */
  ends?: string;
  /** It is what the page was opened for: the focus of a screen reader goes there. */
  takesFocus?: boolean;
  /**
   * Names the screen reader's action that stands for the hold. A click alone then does nothing, where the page teaches to
   * hold.
   */
  action?: string;
  /** Follows the hold from 0 to 1. */
  progress: Animated.Value;
  style?: StyleProp<ViewStyle>;
  children: (isHolding: boolean, isByClick: boolean) => ReactNode;
}

/** No view beneath takes the finger away: it may tremble, slide off or drag at the page. */
const steady = { cancelable: false, blockNativeResponder: true, pressRetentionOffset: 10_000, onLongPress: () => {} };
/** The same in a browser, which would scroll or select instead. */
const still = { touchAction: 'none', userSelect: 'none', outlineStyle: 'solid', outlineWidth: 0 } as ViewStyle;

/** Takes a hold of two seconds anywhere on it. A screen reader finds one button. */
export function HoldArea(props: Props) {
  const { label, onHold, disabled = false, ends, takesFocus, action, progress, style, children } = props;
  const t = useT();
  const area = useRef<View>(null);
  const focused = useTakesFocus();
  const { heldBy, touches, onPress } = useHold(onHold, progress, {
    isDisabled: disabled,
    within: ends ? area : undefined,
    stoppedWords: ends,
  });
  useSaid(heldBy === 'click' && label && t('panic.keep_holding'));
  return (
    <Pressable
      ref={takesFocus ? focused : area}
      role="button"
      aria-label={label}
      aria-busy={heldBy !== null}
      disabled={disabled}
      needsOffscreenAlphaCompositing
      {...steady}
      // Right after a tap, a touch is only offered once it moves: it is taken then, so that the page does not scroll.
      onMoveShouldSetResponder={() => !disabled}
      {...touches}
      onPress={action ? undefined : onPress}
      {...(action && readerAction(action, onHold))}
      style={[still, style]}
    >
      {children(heldBy !== null, heldBy === 'click')}
    </Pressable>
  );
}
