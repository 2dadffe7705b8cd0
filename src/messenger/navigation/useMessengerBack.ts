import { useEffect, useEffectEvent } from 'react';
import { createBackHandlers } from '#/platform/backHandlers';

const handlers = createBackHandlers();

/** The phone's back button while the messenger is in front. True when something in it took the press. */
export const pressMessengerBack = handlers.press;

/**
 * The handler that was mounted last is asked first: calls and sheets before their page, the stack before `Home`. Each
 * registers once, so that this order also holds after a stay in the background.
 */
export function useMessengerBack(handler: () => boolean): void {
  const press = useEffectEvent(handler);
  useEffect(() => handlers.add(() => press()), []);
}
