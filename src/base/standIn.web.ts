declare global {
  interface Window {
    /** Set before the page loads: tests start a stand-in back end of their own each. */
    standInUrl?: string;
    /** Likewise, the app key that their lookup gateway takes. */
    lookupAppKey?: string;
  }
}

export const standInUrl = (): string => window.standInUrl ?? 'http://localhost:8787';

export const standInAppKey = (): string | null => window.lookupAppKey ?? null;
