import { useEffect, useState } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAuth } from '#/api/AuthProvider';
import { handoffToken } from '#/api/launcher';
import { ignoreFailure, inBackground } from '#/base/inBackground';
import { SHOP_BASE_URL, shopAddress } from './address';
import { isClean, noteClean } from './siteData';

/** The shop's address for one opening of its page, and whether an earlier user's site data must be erased first. */
export function useEntrance() {
  const { token } = useAuth();
  const { bottom } = useSafeAreaInsets();
  const [address, setAddress] = useState<string | null>(null);
  const [mustErase, setMustErase] = useState<boolean | null>(null);

  // Built once: a new address, after a renewed token or a changed inset, would reload the site while it is in use.
  useEffect(() => {
    let isCurrent = true;
    async function prepare() {
      const [isErased, handoff] = await Promise.all([
        isClean(),
        token ? handoffToken(token, 'shop').catch(ignoreFailure) : null,
      ]);
      if (!isCurrent) return;
      setMustErase(!isErased);
      setAddress(shopAddress(SHOP_BASE_URL, handoff?.token, bottom));
    }
    void prepare();
    return () => {
      isCurrent = false;
    };
  }, []);

  return {
    address: mustErase === false ? address : null,
    mustErase,
    onErased(isComplete: boolean) {
      if (isComplete) inBackground(noteClean());
      setMustErase(false);
    },
  };
}
