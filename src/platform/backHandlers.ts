type Handler = () => boolean;

/** Who is asked when the back button is pressed: the last to come first, after what lies above everything else. */
export function createBackHandlers() {
  const ordinary: Handler[] = [];
  const topmost: Handler[] = [];

  return {
    add(handler: Handler, isTopmost = false) {
      const handlers = isTopmost ? topmost : ordinary;
      handlers.push(handler);
      return () => {
        handlers.splice(handlers.lastIndexOf(handler), 1);
      };
    },
    /** True when one of them took the press. */
    press: () => [...ordinary, ...topmost].reverse().some((handler) => handler()),
  };
}
