import { type PlainRoute, useStack } from '#/navigation';

/** Leaves a page, unless the user has left it already when the answer comes. */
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
