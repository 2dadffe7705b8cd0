export interface BackEndRequest extends RequestInit {
  headers?: Record<string, string>;
  /** Any call but a GET is sent only once, unless it does no harm when it arrives a second time. */
  mayArriveTwice?: boolean;
}
