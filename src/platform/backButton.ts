import { BackHandler, type NativeEventSubscription } from 'react-native';
import { createBackHandlers } from './backHandlers';

const handlers = createBackHandlers();
let subscription: NativeEventSubscription | undefined;

/**
 * The navigation stack registers a listener of its own, and the listener registered last is asked first. Called after a
 * new stack is mounted, so that layers above it are asked before it.
 */
export function listenAboveStack(): void {
  subscription?.remove();
  subscription = BackHandler.addEventListener('hardwareBackPress', handlers.press);
}

/** The hardware back button. The handler registered last is asked first; it returns true when it took the press. */
export function onBackPress(handler: () => boolean): () => void {
  if (!subscription) listenAboveStack();
  return handlers.add(handler);
}

/** The same for the topmost layer: it is asked first, also when others register later. */
export function onTopmostBackPress(handler: () => boolean): () => void {
  if (!subscription) listenAboveStack();
  return handlers.add(handler, true);
}
