import { createContext, type ReactNode, useContext, useEffect, useRef, useState } from 'react';
import { ignoreFailure } from '#/base/inBackground';
import { onAppActive } from '#/platform/appState';
import { records, WrongKey } from '../core/recordStore';
import { rest } from '../core/rest';
import { TileContext } from '../seams/tileSeams';
import { useAuth } from './AuthProvider';
import { type ChatEngine, openChatEngine } from './engine';

export const ChatContext = createContext<ChatEngine | null>(null);

/** One engine writes the records of an account at a time: the next one opens when the last has closed. */
let lastClosed: Promise<unknown> = Promise.resolve();

interface ChatProviderProps {
  children: ReactNode;
  /**
   * Shown until the stored chats have been read. Where an older install's messages are taken over, which may take half a
   * minute, it is given the part that is done, from 0 to 1.
   */
  fallback?(progress?: number): ReactNode;
}

/** Holds the chats of the account that is signed in, and hands them to the screens below. */
export function ChatProvider({ children, fallback = () => null }: ChatProviderProps) {
  const { auth, session } = useAuth();
  const seams = useContext(TileContext);
  const present = useRef(seams);
  const [engine, setEngine] = useState<ChatEngine | null>(null);
  const [progress, setProgress] = useState<number>();
  const userId = session?.userId;

  useEffect(() => {
    present.current = seams;
  }, [seams]);

  useEffect(() => {
    if (!userId) return;
    const stop = new AbortController();
    const fail = (error: unknown) => {
      if (error instanceof WrongKey && !stop.signal.aborted) present.current.onUnreadable?.();
      else ignoreFailure(error);
    };
    const opening = lastClosed.then(() =>
      openChatEngine(
        {
          auth,
          rest,
          records,
          seams: () => present.current,
          onProgress: (part) => !stop.signal.aborted && setProgress(part),
        },
        stop.signal,
      ),
    );
    opening.then((opened) => {
      if (!stop.signal.aborted) setEngine(opened);
    }, fail);
    return () => {
      stop.abort();
      setEngine(null);
      setProgress(undefined);
      lastClosed = opening.then((opened) => opened.close()).catch(ignoreFailure);
    };
  }, [auth, userId]);

  useEffect(() => onAppActive((active) => active && engine?.onForeground()), [engine]);

  return engine ? <ChatContext value={engine}>{children}</ChatContext> : fallback(progress);
}
