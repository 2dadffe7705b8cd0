type Handler = () => boolean;

/** The handlers of the back button. The one registered last is asked first, but topmost ones before all others. */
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
