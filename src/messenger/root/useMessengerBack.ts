import { useEffect, useEffectEvent } from 'react';
import { createBackHandlers } from '#/platform/backHandlers';

const handlers = createBackHandlers();

/** The phone's back button while the messenger is in front. True when something in it took the press. */
export const pressMessengerBack = handlers.press;

/**
 * What was mounted last is asked first: calls and sheets before their page, and the stack before `Home`, which lies below
 * it. The order has to outlast a stay in the background, so nothing registers anew when the messenger comes back.
 */
export function useMessengerBack(handler: () => boolean): void {
  const press = useEffectEvent(handler);
  useEffect(() => handlers.add(() => press()), []);
}
