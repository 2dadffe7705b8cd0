import { type ReactNode, useRef, useState } from 'react';
import { KeyboardAvoidingView, StyleSheet, View } from 'react-native';

/**
 * What lies in it ends above the keyboard. The toolkit's own view takes its parent's top for that of the window, but pages
 * begin below the status bar, and below the line of a call.
 */
export function AboveKeyboard({ children }: { children: ReactNode }) {
  const ground = useRef<View>(null);
  const [top, setTop] = useState(0);
  return (
    <View
      ref={ground}
      onLayout={() => ground.current?.measureInWindow((_left, distance) => setTop(distance))}
      style={styles.fill}
    >
      <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={top} style={styles.fill}>
        {children}
      </KeyboardAvoidingView>
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
