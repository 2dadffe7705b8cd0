import { type ReactNode, useRef } from 'react';
import { type Animated, Pressable, type StyleProp, type View, type ViewStyle } from 'react-native';
import { useHold } from './useHold';

interface Props {
  /** Without one, a screen reader reads out the words on it. */
  label?: string;
  /** Runs once when a hold completes. What it returns is waited for before any page opens by itself. */
  onHold: () => unknown;
  disabled?: boolean;
  /** The hold ends or clears something: a finger that slides off lets go. */
  ends?: boolean;
  /** Follows the hold from 0 to 1. */
  progress: Animated.Value;
  style?: StyleProp<ViewStyle>;
  children: (isHolding: boolean) => ReactNode;
}

/** No view beneath takes the finger away: it may tremble, slide off or drag at the page. */
const steady = { cancelable: false, blockNativeResponder: true, pressRetentionOffset: 10_000, onLongPress: () => {} };
/** The same in a browser, which would scroll or select instead. */
const still = { touchAction: 'none', userSelect: 'none' } as ViewStyle;

/** Takes a hold of two seconds anywhere on it. A screen reader finds one button. */
export function HoldArea({ label, onHold, disabled = false, ends = false, progress, style, children }: Props) {
  const area = useRef<View>(null);
  const { isHolding, touches, onPress } = useHold(onHold, progress, {
    isDisabled: disabled,
    within: ends ? area : undefined,
  });
  return (
    <Pressable
      ref={area}
      role="button"
      aria-label={label}
      aria-busy={isHolding}
      disabled={disabled}
      {...steady}
      {...touches}
      onPress={onPress}
      style={[still, style]}
    >
      {children(isHolding)}
    </Pressable>
  );
}
