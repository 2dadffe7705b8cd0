import { navigationRef } from './root';

/** The pages in the main stack, the one in front last. */
export const standingPages = () =>
  navigationRef.isReady() ? (navigationRef.current?.getRootState()?.routes ?? []) : [];
const standingKeys = () => standingPages().map(({ key }) => key);

/**
 * Something that lies over the whole main stack and is no page of it: the messenger, the page on which a PIN is set. Pages
 * may come over it; it is in sight again when the user goes back from them.
 */
function createLayer() {
  /** The pages that it lies over; empty as long as no page has come over it. */
  let beneath: readonly string[] = [];
  const leaving = new Set<() => void>();
  const leave = () => {
    for (const listener of leaving) listener();
  };

  const isCovered = () => {
    const keys = standingKeys();
    // None of them stands in a stack that was built after a gate.
    return keys.some((key) => beneath.includes(key)) && !beneath.includes(keys.at(-1) ?? '');
  };

  return {
    isCovered,
    /** It comes to the front itself. */
    rise() {
      beneath = [];
    },
    /** The page in front has just opened over it; `before` stood in the stack until then. */
    cover(before: readonly { key: string }[]) {
      const inFront = standingKeys().at(-1);
      const under = isCovered() ? beneath : before.map(({ key }) => key);
      beneath = under.filter((key) => key !== inFront);
    },
    /** The user goes to this page by its name, not back to where she was. */
    leaveFor(key: string) {
      if (isCovered() && beneath.includes(key)) leave();
    },
    /** The user goes from it to somewhere else. */
    leave,
    onLeft(listener: () => void) {
      leaving.add(listener);
      return () => {
        leaving.delete(listener);
      };
    },
  };
}

export const messengerLayer = createLayer();
export const pinLayer = createLayer();
export const layers = [messengerLayer, pinLayer];

/** To be told with which action a page is being left. */
export function pageIsLeft({ type, payload }: { type: string; payload?: object }): void {
  if (type !== 'NAVIGATE' || !payload || !('name' in payload)) return;
  const target = standingPages().find(({ name }) => name === payload.name);
  if (target) for (const layer of layers) layer.leaveFor(target.key);
}
