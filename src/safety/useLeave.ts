import { useT } from '#/i18n';
import { type PlainRoute, useStack } from '#/navigation';
import { say } from '#/platform/screenReader';

/** Leaves a page, unless the user has left it already when the answer comes. */
export function useLeave() {
  const { navigation, navigate, replace, canGoBack, goBack } = useStack();
  const t = useT();
  const leaveForHome = () => {
    if (navigation.isFocused()) navigate('Launcher');
  };
  return {
    leaveForHome,
    /** The user has ended or cleared something. Its page goes at once, and can no longer say so. */
    finish() {
      leaveForHome();
      say(t('common.done'));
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
