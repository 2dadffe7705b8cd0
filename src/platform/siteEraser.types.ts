/** Takes from the phone the cookies of all its web pages, and what one site has stored. Draws nothing. */
export interface SiteEraserProps {
  url: string;
  /** False when it is not certain that everything has gone. */
  onDone(isClean: boolean): void;
}
