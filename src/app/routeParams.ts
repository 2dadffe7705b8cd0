import type { SignupResume } from '#/onboarding';
import type { RouteName } from './routeNames';

/** What a route is opened with. A route that is not listed takes nothing that its screen relies on. */
interface RouteParams {
  SignupV2: { resume: SignupResume; signupToken?: string } | undefined;
  AlarmCountdown: { sessionId?: string } | undefined;
  AlarmPress: { sessionId?: string } | undefined;
  /** Without an alarm's id: the user's current one. `raiseFailed`: one was meant to go out just now, and did not. */
  AlarmTruth: { alarmId?: string; raiseFailed?: boolean; sessionId?: string } | undefined;
  AlarmAlert: { alarmId: string; ownerName?: string };
  /** Where help is needed, empty when unknown. Without it the card reads the user's own check-in. */
  NineNineNine: { address?: string } | undefined;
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
