import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { APP_VERSION_CODE } from '#/base/version';
import { onAppActive } from '#/platform/appState';
import { openAddress } from '#/ui/links';
import { type AppRelease, getAppRelease, updateStatus } from './release';

interface UpdateContextValue {
  /** The running build may not be used any more. */
  forceUpdate: boolean;
  updateAvailable: boolean;
  /** The last record read; null before the first. */
  release: AppRelease | null;
  /** Reads the record now; null when that fails. */
  readRelease(): Promise<AppRelease | null>;
  dismissBanner(): void;
  bannerDismissed: boolean;
  installUpdate(): void;
}

const UpdateContext = createContext<UpdateContextValue | null>(null);

/** Reads the release record at the start and at each return to the app. A failed read changes nothing. */
export function UpdateProvider({ children }: { children: ReactNode }) {
  const [release, setRelease] = useState<AppRelease | null>(null);
  const [dismissedCode, setDismissedCode] = useState<number | null>(null);

  async function readRelease() {
    const answer = await getAppRelease().catch(() => null);
    if (answer) setRelease(answer);
    return answer;
  }

  useEffect(() => {
    void readRelease();
    return onAppActive((active) => active && void readRelease());
  }, []);

  const status = updateStatus(release, APP_VERSION_CODE);
  const value: UpdateContextValue = {
    forceUpdate: status === 'force',
    updateAvailable: status === 'update',
    release,
    readRelease,
    dismissBanner: () => release && setDismissedCode(release.versionCode),
    bannerDismissed: release !== null && dismissedCode === release.versionCode,
    installUpdate: () => release?.apkUrl && openAddress(release.apkUrl),
  };
  return <UpdateContext value={value}>{children}</UpdateContext>;
}

export function useUpdate(): UpdateContextValue {
  const value = useContext(UpdateContext);
  if (!value) throw new Error('useUpdate must be used within an UpdateProvider');
  return value;
}
