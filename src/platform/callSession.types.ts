/** What the phone does for people who talk on a call. */
export interface CallSession {
  /**
   * The microphone is on, and the app in front: the sound goes to the ear or a headset, the screen stays on where no ear is
   * near, and the call goes on while the app is away.
   */
  begin(): void;
  /** Missing where the app has no say in where the sound goes. */
  setLoudspeaker?(isOn: boolean): void;
  end(): void;
}
