import { createContext, type ReactNode, useContext, useEffect, useState, useSyncExternalStore } from 'react';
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

export function MessagesTileProvider({ children }: { children: ReactNode }) {
  const { token } = useAuth();
  const [overlay] = useState(createMessengerOverlay);
  useEffect(() => overlay.start(), [overlay]);
  useEffect(() => overlay.setToken(token), [overlay, token]);
  return <OverlayContext value={overlay}>{children}</OverlayContext>;
}
