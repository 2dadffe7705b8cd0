import { type PlainRoute, useStack } from '#/navigation';

/** Moves on from a page. A late answer moves nobody who has gone elsewhere by then. */
export function useLeave() {
  const { navigation, navigate, replace, canGoBack, goBack } = useStack();
  return {
    leaveForHome() {
      if (navigation.isFocused()) navigate('Launcher');
    },
    /** To the page beneath, for a page that has come up over something else the user was doing. */
    close() {
      if (!navigation.isFocused()) return;
      if (canGoBack()) goBack();
      else navigate('Launcher');
    },
    giveWayTo(route: PlainRoute) {
      if (navigation.isFocused()) replace(route);
    },
  };
}
