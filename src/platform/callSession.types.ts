/** What the phone does for people who talk on a call. */
export interface CallSession {
  /** The microphone is on: the sound goes to the ear. */
  begin(): void;
  setLoudspeaker(isOn: boolean): void;
  end(): void;
}
