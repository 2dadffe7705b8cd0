import type { ReactNode } from 'react';
import { type Animated, Pressable, type StyleProp, type ViewStyle } from 'react-native';
import { useHold } from './useHold';

interface Props {
  /** Without one, a screen reader reads out the words on it. */
  label?: string;
  /** Runs once when a hold completes. What it returns is waited for before any page opens by itself. */
  onHold: () => unknown;
  disabled?: boolean;
  /** Follows the hold from 0 to 1. */
  progress: Animated.Value;
  style?: StyleProp<ViewStyle>;
  children: (isHolding: boolean) => ReactNode;
}

/** Only lifting the finger ends a hold: it may tremble, slide off or drag at the page. */
const steady = { cancelable: false, blockNativeResponder: true, pressRetentionOffset: 10_000, onLongPress: () => {} };
/** The same in a browser, which would scroll or select instead. */
const still = { touchAction: 'none', userSelect: 'none' } as ViewStyle;

/** Takes a hold of two seconds anywhere on it. A screen reader finds one button. */
export function HoldArea({ label, onHold, disabled = false, progress, style, children }: Props) {
  const { isHolding, touches, onPress } = useHold(onHold, progress, disabled);
  return (
    <Pressable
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
