import { createContext, type ReactNode, useContext, useEffect, useState, useSyncExternalStore } from 'react';
import { config } from '#/base/config';
import { inBackground } from '#/base/inBackground';
import { onAppActive } from '#/platform/appState';
import { storage } from '#/platform/storage';
import { records } from '../core/recordStore';
import { rest } from '../core/rest';
import { createMessengerAuth, type MessengerAuth, type MessengerAuthState } from '../core/session';
import { TileContext } from '../seams/tileSeams';

type MessengerAuthContextValue = MessengerAuthState & MessengerAuth['actions'] & { auth: MessengerAuth };

export const MessengerAuthContext = createContext<MessengerAuthContextValue | null>(null);

export function AuthProvider({ handoffToken, children }: { handoffToken: string | null; children: ReactNode }) {
  const { openNonce, newHandoff, onSignIn } = useContext(TileContext);
  const isHidden = openNonce === 0;
  const [auth] = useState(() =>
    createMessengerAuth({ rest, records, url: config.messengerUrl, newHandoff, startsHidden: isHidden }),
  );
  const state = useSyncExternalStore(auth.subscribe, auth.get);

  useEffect(() => {
    auth.start(handoffToken).then((end) => end && onSignIn?.(end));
  }, [auth, handoffToken]);

  // The main app may know the user by another id. With her account, it also erases what is kept under this one.
  const userId = state.session?.userId;
  useEffect(() => {
    if (userId) inBackground(storage.set('messagesUser', userId));
  }, [userId]);

  useEffect(() => {
    if (!isHidden) auth.holdAccount();
  }, [auth, isHidden]);

  useEffect(() => {
    const stop = onAppActive(auth.setActive);
    return () => {
      stop();
      auth.close();
    };
  }, [auth]);

  return <MessengerAuthContext value={{ ...state, ...auth.actions, auth }}>{children}</MessengerAuthContext>;
}

export function useAuth(): MessengerAuthContextValue {
  const value = useContext(MessengerAuthContext);
  if (!value) throw new Error('useAuth must be used within an AuthProvider');
  return value;
}
