import { BackHandler, type NativeEventSubscription } from 'react-native';
import { createBackHandlers } from './backHandlers';

const handlers = createBackHandlers();
let subscription: NativeEventSubscription | undefined;

/**
 * The navigation stack listens to the button by itself, and whoever listened last is asked first. Called when a new
 * stack stands, so that what lies above it is asked before it.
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

/** The same for what lies above everything else: it is asked first, whoever registers later. */
export function onTopmostBackPress(handler: () => boolean): () => void {
  if (!subscription) listenAboveStack();
  return handlers.add(handler, true);
}
