import { type ReactNode, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useKeyboardTop } from '#/ui/useHasKeyboard';

interface Props {
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/**
 * What lies in it ends above the keyboard. The toolkit's own view takes its parent's top for that of the window, and knows
 * nothing of a keyboard that was up before it: one stays up when the focus goes from a field to that of the next page.
 */
export function AboveKeyboard({ style, children }: Props) {
  const ground = useRef<View>(null);
  const [foot, setFoot] = useState(0);
  const keyboardTop = useKeyboardTop();
  const covered = keyboardTop === null ? 0 : Math.max(0, foot - keyboardTop);
  return (
    <View
      ref={ground}
      onLayout={() => ground.current?.measureInWindow((_left, top, _width, height) => setFoot(top + height))}
      style={[styles.fill, style, { paddingBottom: covered }]}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
