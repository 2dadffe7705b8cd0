import { AppState } from 'react-native';

export const isAppActive = (): boolean => AppState.currentState === 'active';

/** Tells when the app comes to the foreground (true) and when it leaves it (false). */
export function onAppActive(listener: (active: boolean) => void): () => void {
  let active = isAppActive();
  const subscription = AppState.addEventListener('change', (state) => {
    if ((state === 'active') === active) return;
    active = !active;
    listener(active);
  });
  return () => subscription.remove();
}
