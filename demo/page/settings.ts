/** What the server tells the page with the two phones. */
export interface DemoSettings {
  /** Another one at each start of the server: its phones begin anew. */
  start: string;
  /** Where the pages of the two phones come from. */
  phones: [string, string];
  people: { username: string; workingName: string; note: string }[];
  /** How to sign in by hand. */
  signIn: string;
}

/** What the page tells a phone. */
export type PhoneButton = 'putAway' | 'takeUp' | 'back';
