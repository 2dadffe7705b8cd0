const DOUBLE_TAP_MS = 600;

/** For a button that gives its place to another one: the second tap of a double tap must not press that, too. */
export function createDoubleTap() {
  let lastAt = 0;
  return {
    note() {
      lastAt = Date.now();
    },
    isSecond: () => Math.abs(Date.now() - lastAt) < DOUBLE_TAP_MS,
  };
}
