/** Marks a moment of the start for measurements; only a browser keeps such marks. */
export function mark(_name: string): void {}
