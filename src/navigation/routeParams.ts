import type { CapturedFile, LivenessRecording, SignupResume } from '#/api/auth';
import type { SentId } from '#/api/records';
import type { RouteName } from './pages';

/** A camera screen goes back by itself before it hands over its file. Left without one, it calls nothing. */
interface Capture<File> {
  onCaptured(file: File): void;
  /** Where the user is in a longer form. */
  step?: number;
  total?: number;
}

/** What a route is opened with. A route that is not listed takes nothing that its screen relies on. */
interface RouteParams {
  SignupV2: { resume: SignupResume; signupToken?: string } | undefined;
  DocumentCapture: Capture<CapturedFile>;
  LivenessCapture: Capture<LivenessRecording>;
  AlarmCountdown: { sessionId?: SentId } | undefined;
  AlarmPress: { sessionId?: SentId } | undefined;
  /** Without an alarm's id: the user's current one. */
  AlarmTruth: { alarmId?: string } | undefined;
  AlarmAlert: { alarmId: string; ownerName?: string };
  /** Where help is needed, empty when unknown. Without it the card reads the user's own check-in. */
  NineNineNine: { address?: string } | undefined;
  Nudge: { sessionId?: string } | undefined;
  /** The crisis card that is open, empty for the list of them; without it none is. */
  TheCode: { crisis?: string } | undefined;
  ShoutPost: { postId: string };
  /** With the id of an own shout, the new one begins as a copy of it. */
  ShoutCompose: { editId?: string } | undefined;
  /** `focusPublish` scrolls to the card that publishes the listing. */
  Escorts: { focusPublish?: boolean } | undefined;
  /** `renew` extends the badge, once. */
  EscortsAvailability: { renew?: boolean } | undefined;
  /** With an id: the page of that listing. */
  EscortsBrowse: { profileId?: string } | undefined;
  EscortsThread: { conversationId: string; counterpartyName: string; status: string };
  /** A phone number to search at once. */
  Search: { prefill?: string } | undefined;
  CaveoShareResult: { sharedText: string };
  ReportForm: { prefillType?: string; prefillValue?: string; fromEscorts?: boolean } | undefined;
  GreenFlagForm: { prefillType?: string; prefillValue?: string } | undefined;
  ReportDetail: { reportId: string };
  ViewAllReports: { flagType: 'red' | 'green' };
}

export type RootParamList = {
  [Name in RouteName]: Name extends keyof RouteParams ? RouteParams[Name] : object | undefined;
};

/** A page with all that it needs to open. */
export type Destination = {
  [Name in RouteName]: undefined extends RootParamList[Name]
    ? { route: Name; params?: RootParamList[Name] }
    : { route: Name; params: RootParamList[Name] };
}[RouteName];

/** The pages that open without parameters. */
export type PlainRoute = { [Name in RouteName]: undefined extends RootParamList[Name] ? Name : never }[RouteName];

/**
 * The parameters as the last argument of a function: `navigate('ReportDetail')` without its `reportId` does not
 * compile.
 */
export type RouteArguments<Name extends RouteName> = [Name] extends [PlainRoute]
  ? [params?: RootParamList[Name]]
  : [params: RootParamList[Name]];

declare global {
  namespace ReactNavigation {
    interface RootParamList extends AppRoutes {}
  }
}

type AppRoutes = RootParamList;
