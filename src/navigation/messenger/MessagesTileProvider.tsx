import { createContext, type ReactNode, useContext, useEffect, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { createMessengerOverlay, type MessengerOverlay } from './overlay';

const OverlayContext = createContext<MessengerOverlay | null>(null);

/** The messenger as the rest of the app reaches it: it is no page of the main stack but lies over all of it. */
export function useMessagesTile() {
  const overlay = useContext(OverlayContext);
  if (!overlay) throw new Error('useMessagesTile must be used within MessagesTileProvider');
  const { unread, ...state } = useSyncExternalStore(overlay.subscribe, overlay.get);
  // A conversation covers the tab bar; a call in it leaves room for it, since a hold there may have to raise the alarm.
  const hasBar = state.atRoot || state.callPhase !== 'none';
  return {
    ...state,
    ...overlay.actions,
    hasBar,
    unreadMessages: unread.messages,
    unreadShoutAnswers: unread.shoutAnswers,
  };
}

/** The phone may end the page of the app while the script runs on: what was tapped before opens in the next page. */
const overlay = createMessengerOverlay();

export function MessagesTileProvider({ children }: { children: ReactNode }) {
  const { token } = useAuth();
  useEffect(() => overlay.start(), []);
  useEffect(() => overlay.setToken(token), [token]);
  return <OverlayContext value={overlay}>{children}</OverlayContext>;
}
