/** One page of the web inside the app: it stays at its address and can only speak to the app by messages. */
export interface WebPageProps {
  url: string;
  /** A text that the page itself has posted. */
  onMessage(text: string): void;
  /** The page did not load, or has led elsewhere. */
  onFail(): void;
}
