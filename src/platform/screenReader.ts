import { AccessibilityInfo, AppState, type View } from 'react-native';
import { createReaderFocus } from './readerFocus';

const reader = AccessibilityInfo;

/**
 * Has the screen reader say what is drawn. Live regions are no way to do that on Android: texts have none, and what
 * appears inside one is passed over. In the background the app is silent.
 */
export function say(text: string): void {
  if (AppState.currentState !== 'background') reader.announceForAccessibility(text);
}

/** What was just drawn is not yet known to the screen reader. */
const DRAWN_MS = 100;

const focus = createReaderFocus<View>((view) => {
  const timer = setTimeout(() => reader.sendAccessibilityEvent(view, 'focus'), DRAWN_MS);
  return () => clearTimeout(timer);
});

export const { focusOn, takeFocus } = focus;

/** On the root of the app: what was pressed last gets the focus back. Only the clicks of a screen reader come this way. */
export const followFocus = { onClickCapture: (event: { target: View }) => focus.isOn(event.target) };
