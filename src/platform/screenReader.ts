import { useSyncExternalStore } from 'react';
import { AccessibilityInfo, AppState, TextInput, type View } from 'react-native';
import { inBackground } from '#/base/inBackground';
import { createStore } from '#/base/store';
import { wait } from '#/base/wait';
import { createReaderFocus } from './readerFocus';

/** What was just drawn is not yet known to the screen reader. */
const DRAWN_MS = 100;
/** Reading out what has the focus would cut off what was said just before. */
const FOCUSED_MS = 400;

const app = AppState;
const reader = AccessibilityInfo;
const fields = TextInput.State;
let quietUntil = 0;
let said = Promise.resolve();

const isOn = createStore(false);
inBackground(reader.isScreenReaderEnabled().then(isOn.set));
reader.addEventListener('screenReaderChanged', isOn.set);

/** Whether the phone's screen reader is on. */
export const useScreenReader = () => useSyncExternalStore(isOn.subscribe, isOn.get);

/** In the background the app is silent. */
function announce(text: string) {
  if (app.currentState !== 'background') reader.announceForAccessibility(text);
}

/**
 * Has the screen reader say what is drawn. Live regions are no way to do that on Android: texts have none, and what
 * appears inside one is passed over.
 */
export function say(text: string): void {
  // One after the other. What is drawn in the same moment may take the focus.
  said = said.then(async () => {
    const quietForMs = quietUntil - Date.now();
    if (quietForMs > 0) await wait(quietForMs);
    announce(text);
  });
}

const focus = createReaderFocus<View>((view) => {
  const field = fields.currentlyFocusedInput();
  quietUntil = Date.now() + FOCUSED_MS;
  const timer = setTimeout(() => {
    const typedIn = fields.currentlyFocusedInput();
    // A field that has opened the keyboard meanwhile keeps the focus.
    if (!typedIn || typedIn === field) reader.sendAccessibilityEvent(view, 'focus');
  }, DRAWN_MS);
  return () => clearTimeout(timer);
});

export const { focusOn, takeFocus } = focus;

/** On the root of the app: what was pressed last gets the focus back. Only the clicks of a screen reader come this way. */
export const followFocus = { onClickCapture: (event: { target: View }) => focus.isOn(event.target) };
