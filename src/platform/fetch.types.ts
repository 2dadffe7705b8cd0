export interface BackEndRequest extends RequestInit {
  headers?: Record<string, string>;
  /** Any call but a GET is sent only once, unless it does no harm when it arrives a second time. */
  mayArriveTwice?: boolean;
  /**
   * How long the phone's HTTP client waits for the whole answer. The caller's own timer stands still while the phone is
   * locked.
   */
  limitMs?: number;
}
