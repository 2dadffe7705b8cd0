import type { RouteName } from './routeNames';

/** What a route is opened with. A route that is not listed takes nothing that its screen relies on. */
interface RouteParams {
  AlarmCountdown: { sessionId?: string } | undefined;
  AlarmTruth: { alarmId?: string } | undefined;
  AlarmAlert: { alarmId: string; ownerName?: string };
  Nudge: { sessionId?: string } | undefined;
  EscortsAvailability: { renew?: boolean } | undefined;
  CaveoShareResult: { sharedText: string };
}

export type RootParamList = {
  [Name in RouteName]: Name extends keyof RouteParams ? RouteParams[Name] : object | undefined;
};

declare global {
  namespace ReactNavigation {
    interface RootParamList extends AppRoutes {}
  }
}

type AppRoutes = RootParamList;
