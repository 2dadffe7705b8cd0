import { type PlainRoute, useStack } from '#/navigation';

/** Moves on from a page once an answer allows it. Whoever has gone elsewhere by then is left in peace. */
export function useLeave() {
  const { navigation, navigate, replace } = useStack();
  return {
    leaveForHome() {
      if (navigation.isFocused()) navigate('Launcher');
    },
    giveWayTo(route: PlainRoute) {
      if (navigation.isFocused()) replace(route);
    },
  };
}
