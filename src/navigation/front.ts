import { useRoute } from '@react-navigation/native';
import { useEffect } from 'react';
import { createStore } from '#/base/store';
import { pageFacts, type RouteName, type StandingPage } from './pages';
import type { Level, Thing } from './precedence';
import { navigationRef } from './root';
import { onRouteChange } from './routeChanges';

interface Above {
  gate: Level | null;
  messenger: Level | null;
  /** The page on which a PIN is set. */
  pin: Level | null;
}

/** What lies over the main stack, told by those who put it there; null while it does not. */
const above = createStore<Above>({ gate: null, messenger: null, pin: null });

/** What pages say of themselves, by their keys. */
const said = createStore<Readonly<Record<string, Level | undefined>>>({});

const routeInFront = () => (navigationRef.isReady() ? navigationRef.current?.getCurrentRoute() : undefined);

/** How weighty a page of the stack is now. */
export const levelOfPage = ({ key, name }: { key: string; name: string }): Level =>
  said.get()[key] ?? pageFacts(name as RouteName).level;

const moved = createStore(0);
onRouteChange(() => moved.set(moved.get() + 1));

function behindGates(): Level {
  const { messenger, pin } = above.get();
  const route = routeInFront();
  return messenger ?? pin ?? (route ? levelOfPage(route) : 'page');
}

/** The page of the stack that is in sight. */
function routeInSight() {
  const { messenger, pin } = above.get();
  return messenger || pin ? undefined : routeInFront();
}

/** What a finger meets now. */
export const front = {
  get: (): Thing => ({ level: above.get().gate ?? behindGates() }),
  /** The same without the gates: what one of them would cover. */
  behindGates,
  /** Changes with every other page in front. */
  key: (): string | undefined => routeInSight()?.key ?? (above.get().messenger ? 'messenger' : undefined),
  /** The page of the main stack that is in sight, behind a gate too. */
  page(): StandingPage | undefined {
    const route = routeInSight();
    return route && { route: route.name as RouteName, params: route.params };
  },
  subscribe(listener: () => void) {
    const stops = [above, said, moved].map(({ subscribe }) => subscribe(listener));
    return () => {
      for (const stop of stops) stop();
    };
  },
  /** A page has been opened just now. The stack itself tells of that only after it was drawn. */
  hasMoved: () => moved.set(moved.get() + 1),
  /** This page is about to show something else: what it has said of its weight holds no more. */
  forgetLevel: (key: string) => said.patch({ [key]: undefined }),
  tell(changes: Partial<Above>) {
    const now = above.get();
    if (Object.entries(changes).some(([name, level]) => now[name as keyof Above] !== level)) above.patch(changes);
  },
};

/** For a page whose weight changes while it is open: an alarm that is over is an ordinary page. */
export function useFrontLevel(level: Level): void {
  const { key } = useRoute();
  useEffect(() => {
    said.patch({ [key]: level });
    return () => said.patch({ [key]: undefined });
  }, [key, level]);
}
