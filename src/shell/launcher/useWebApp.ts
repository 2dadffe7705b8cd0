import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { isSessionOver } from '#/api/client';
import { handoffToken } from '#/api/launcher';
import { holds, useMessagesTile } from '#/navigation';
import { isAppActive } from '#/platform/appState';
import { openAddress } from '#/ui/links';
import { handoffAddress, type LauncherKey } from './rules';

/**
 * Opens sub-apps that live on the web. The token that signs the page in may take long to come: the browser then opens
 * only if the user still waits for it.
 */
export function useWebApp() {
  const { token } = useAuth();
  const isFocused = useIsFocused();
  const { visible: isMessengerVisible } = useMessagesTile();
  const isInFront = useRef(false);
  const last = useRef<LauncherKey>(undefined);
  const [awaited, setAwaited] = useState<LauncherKey>();

  useEffect(() => {
    isInFront.current = isFocused && !isMessengerVisible;
    return () => {
      isInFront.current = false;
    };
  }, [isFocused, isMessengerVisible]);

  const open = async (key: LauncherKey, address: string) => {
    if (!token || awaited === key) return;
    last.current = key;
    setAwaited(key);
    const handoff = await handoffToken(token, key).catch(() => null);
    // Another one has been tapped since.
    if (last.current !== key) return;
    setAwaited(undefined);
    const isWanted = isInFront.current && isAppActive() && !holds.isUnderWay() && !isSessionOver(token);
    if (isWanted) openAddress(handoffAddress(address, handoff?.token));
  };
  return { awaited, open };
}
