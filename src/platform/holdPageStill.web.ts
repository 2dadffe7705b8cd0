const stop = (event: Event) => event.preventDefault();

/** The browser decides at the first move whether a touch scrolls; from here on none does. */
export function holdPageStill(): () => void {
  document.addEventListener('touchmove', stop, { passive: false });
  return () => document.removeEventListener('touchmove', stop);
}
