/** One finger on the screen, at a point of the window. */
export interface Touch {
  id: string;
  x: number;
  y: number;
  /** When the finger did this, on `touchClock`. A busy app hears of it much later. */
  at: number;
}

export interface TouchWatcher {
  onDown(touch: Touch): void;
  onMove(touch: Touch): void;
  /** The finger has left, or the system took its touch away. */
  onUp(touch: Touch): void;
}
