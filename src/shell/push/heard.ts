import { deafSecond, front, isSamePage, type RouteRequest, routeRequests, silence } from '#/navigation';
import type { PanicRoute } from './rules';

/** The pages that are announced by a sound. */
type HeardPage = Extract<PanicRoute, { route: 'Nudge' | 'AlarmAlert' }>;

interface Notice {
  page: HeardPage;
  show(): void;
  hide(): void;
}

export const isPage = (request: RouteRequest, page: HeardPage): boolean =>
  !('show' in request) && isSamePage(request, page);

/**
 * A colleague's alarm and a nudge are heard at once, whether or not their page opens: the phone may lie on a table with the
 * app in front. During a silence they wait with their page, and are heard after it.
 */
export function createHeard() {
  let shown: readonly Notice[] = [];
  let unheard: readonly Notice[] = [];

  const others = (notices: readonly Notice[], page: HeardPage) => notices.filter((one) => !isSamePage(one.page, page));

  function announce(notice: Notice) {
    shown = [...others(shown, notice.page), notice];
    notice.show();
  }

  /** Its page has been touched, or the matter is over. */
  function end(page: HeardPage) {
    for (const notice of shown) if (isSamePage(notice.page, page)) notice.hide();
    shown = others(shown, page);
    unheard = others(unheard, page);
  }

  return {
    arrive(notice: Notice) {
      if (silence.isOn()) unheard = [...others(unheard, notice.page), notice];
      else announce(notice);
    },
    end,
    /** The alarms that have been announced, or are to be. */
    alarms: () => [...shown, ...unheard].flatMap(({ page }) => (page.route === 'AlarmAlert' ? [page] : [])),
    endAll() {
      for (const { page } of [...shown, ...unheard]) end(page);
    },
    /** To be called when a finger comes down anywhere. */
    touch() {
      const inSight = front.page();
      if (!inSight || deafSecond.get()) return;
      for (const { page } of shown) if (isSamePage(page, inSight)) end(page);
    },
    /** Announces after a silence what still waits then. */
    start: () =>
      silence.subscribe(() => {
        if (unheard.length === 0 || silence.isOn()) return;
        const waiting = unheard.filter(({ page }) => routeRequests.getKept().some((request) => isPage(request, page)));
        unheard = [];
        for (const notice of waiting) announce(notice);
      }),
  };
}

export const heard = createHeard();
