/** Moves the screen reader's focus with `move`, which returns what calls that off. */
export function createReaderFocus<Target>(move: (view: Target) => () => void) {
  let last: Target | null = null;
  let callOff = () => {};

  function focusOn(view: Target) {
    callOff();
    callOff = move(view);
    last = view;
  }

  return {
    focusOn,
    /** The user has put the focus there. */
    isOn(view: Target) {
      last = view;
    },
    /** For what opens over a page. Returns what gives the focus back to where it was. */
    takeFocus(view: Target): () => void {
      const before = last;
      focusOn(view);
      return () => {
        if (before) focusOn(before);
      };
    },
  };
}
