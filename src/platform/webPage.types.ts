import type { Ref } from 'react';

/** One page of the web inside the app: it stays at its address and can only speak to the app by messages. */
export interface WebPageProps {
  url: string;
  /** A text that the page itself has posted. */
  onMessage(text: string): void;
  /** The page did not load, or has led elsewhere. */
  onFail(): void;
}

/** A web site inside the app, on which people follow links. It exchanges no messages with the app. */
export interface WebsiteProps {
  ref?: Ref<WebsiteHandle>;
  url: string;
  /** Starts without cookies, cache and history, and takes no cookies from other sites. */
  isPrivate?: boolean;
  /** Added to the browser's own name, so that the site can tell the app from a browser. */
  userAgent?: string;
  /** Whether the hardware back button goes back on the site. Only for the screen in front. */
  takesBackButton: boolean;
  /** A page has finished loading, whether it succeeded or not. */
  onLoadEnd?(): void;
  /** A page could not be reached, or was answered with an error. Called before `onLoadEnd`. */
  onFail?(): void;
}

export interface WebsiteHandle {
  /** Goes back one page. False when there is none. */
  goBack(): boolean;
}
