import type { View } from 'react-native';
import { phoneSide } from './phone.web';
import { createReaderFocus } from './readerFocus';

const KEPT_MS = 1000;

/** Out of reach for tests that look for a text on the page. */
const region = (() => {
  const host = document.createElement('div');
  host.style.cssText = 'position:fixed;width:1px;height:1px;overflow:hidden;clip-path:inset(50%)';
  const live = document.createElement('div');
  live.ariaLive = 'polite';
  host.attachShadow({ mode: 'closed' }).append(live);
  document.body.append(host);
  return live;
})();

export const useScreenReader = () => window.phoneLaunch?.screenReader === true;

export function say(text: string): void {
  phoneSide.record('ScreenReader', 'say', [text]);
  const line = document.createElement('p');
  line.textContent = text;
  region.append(line);
  setTimeout(() => line.remove(), KEPT_MS);
}

/** The user moves the focus with the keyboard. */
let isKeyed = false;
document.addEventListener('keydown', () => (isKeyed = true));
document.addEventListener('pointerdown', () => (isKeyed = false));

const focus = createReaderFocus<HTMLElement>((element) => {
  const field = document.activeElement;
  // A field of what has opened may have the focus already.
  if (field?.matches('input, textarea') && !field.closest('[inert]')) return () => {};
  if (!element.hasAttribute('tabindex')) element.tabIndex = -1;
  if (element.tabIndex < 0 || !isKeyed) {
    // Nobody has moved the focus there, so it does not show.
    element.style.outline = 'none';
    element.addEventListener('blur', () => element.style.removeProperty('outline'), { once: true });
  }
  element.focus({ preventScroll: true });
  return () => {};
});
document.addEventListener('focusin', ({ target }) => focus.isOn(target as HTMLElement));

// The toolkit's views are the page's elements.
export const focusOn = focus.focusOn as unknown as (view: View) => void;
export const takeFocus = focus.takeFocus as unknown as (view: View) => () => void;
export const followFocus = {};
