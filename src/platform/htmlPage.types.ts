import type { Ref } from 'react';

export interface HtmlPageHandle {
  /** Runs one line of script in the page. */
  run(script: string): void;
}

/** A page that the app has as a text. It sees no file, no token and nothing that the app stores. */
export interface HtmlPageProps {
  html: string;
  /** Names the page for a screen reader. */
  title: string;
  /** Stands behind the page until it has drawn itself. */
  background: string;
  /** Video plays in its place and begins by itself; the page does not scroll. */
  isPlayer?: boolean;
  /** Hears what the page posts to `window.ReactNativeWebView`. Without it the page has no such object. */
  onMessage?(text: string): void;
  ref?: Ref<HtmlPageHandle>;
}
