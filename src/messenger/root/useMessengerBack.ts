import { useContext, useEffect, useEffectEvent } from 'react';
import { onBackPress } from '#/platform/backButton';
import { TileContext } from '../host/tileSeams';

/**
 * The phone's back button, while a person can see the messenger. What registers last is asked first: pages before their
 * stack, and the stack before `Home`, which lies below it.
 */
export function useMessengerBack(handler: () => boolean): void {
  const { visible = false } = useContext(TileContext);
  const press = useEffectEvent(handler);
  useEffect(() => (visible ? onBackPress(() => press()) : undefined), [visible]);
}
