import type {} from '../../src/platform/phone.web.ts';
import type { PhoneButton } from './settings.ts';

// Runs in each phone before the app does, and presses the buttons that stand beside it.

addEventListener('message', ({ source, data }: MessageEvent<PhoneButton>) => {
  if (source !== parent) return;
  if (data === 'putAway') window.phone.background();
  if (data === 'takeUp') window.phone.foreground();
  if (data === 'back') window.phone.back();
});

// A phone has no scroll bars.
const style = document.createElement('style');
style.textContent = '* { scrollbar-width: none }';
document.head.append(style);

// A first message needs keys that this phone makes when Messages is opened: so that is done once, before anybody sees it.
const waitingForTabs = setInterval(() => {
  const messages = document.querySelectorAll<HTMLElement>('[role=tablist] [role=tab]')[2];
  if (!messages) return;
  clearInterval(waitingForTabs);
  messages.click();
  setTimeout(window.phone.back);
}, 50);
