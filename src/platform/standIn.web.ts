declare global {
  interface Window {
    /** Set before the page loads: tests start a stand-in back end of their own each. */
    standInUrl?: string;
  }
}

export const standInUrl = (): string => window.standInUrl ?? 'http://localhost:8787';
