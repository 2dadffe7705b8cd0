const DOUBLE_TAP_MS = 600;

/** For a button that gives its place to another one: the second tap of a double tap must not press that, too. */
export function createDoubleTap() {
  let lastAt = 0;
  const note = () => {
    lastAt = Date.now();
  };
  const isSecond = () => Math.abs(Date.now() - lastAt) < DOUBLE_TAP_MS;
  return {
    note,
    isSecond,
    /** Where the next button of the same kind comes up: a row that is removed gives its place to the one below. */
    once(act: () => void) {
      if (isSecond()) return;
      note();
      act();
    },
  };
}
