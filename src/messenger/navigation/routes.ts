import { useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';

/** Names the person whose conversation is to be opened. Its messages come from the chats. */
export interface ConversationStub {
  id: string;
  userId: string;
  handle: string;
  initial: string;
  colorIndex: number;
  preview: string;
  time: string;
  thread: readonly never[];
}

interface Peer {
  peerId: string;
  handle: string;
}

/** A message that goes with a report. */
export interface ReportAttachment {
  id: string;
  from: 'me' | 'reported';
  body: string;
  ts: number;
}

/** Every page of the messenger with what it is opened with. */
export type MessengerRoutes = {
  Home: undefined;
  Shouts: undefined;
  MessagesSettings: undefined;
  Archived: undefined;
  /** `origin` "shout": leaving the thread leads back to the Shout board. */
  Conversation: { conversation: ConversationStub; origin?: 'list' | 'shout' };
  Discovery: { shareCode?: string } | undefined;
  MessageRequests: undefined;
  LinkedDevices: undefined;
  Profile: undefined;
  Appearance: undefined;
  HandoffLanding: undefined;
  SignIn: undefined;
  PickUsername: undefined;
  NotificationsPrimer: undefined;
  SetSubject: Peer & { current?: string };
  ContactInfo: { conversation: ConversationStub; fromConversation?: boolean };
  VerifySafetyNumber: Peer;
  Report: Peer & { attached?: readonly ReportAttachment[] };
  SelectReportMessages: Peer & { preselectedIds: readonly string[] };
  DisappearingMessages: Peer;
  /** No page leads here: a request opens in `Conversation`. */
  MessageRequestDetail: Pick<ConversationStub, 'handle' | 'initial' | 'colorIndex' | 'preview'>;
  InviteQR: undefined;
  ShareCode: undefined;
  PrivacySettings: undefined;
  BlockedUsers: undefined;
  BackupDetail: undefined;
  RecoveryPhrase: undefined;
  CreateGroup: undefined;
  GroupThread: { groupId: string };
  GroupDetails: { groupId: string };
  Account: undefined;
  NotificationsSettings: undefined;
};

/** The messenger's own stack, as its pages use it. */
export const useMessengerStack = () => useNavigation<NativeStackNavigationProp<MessengerRoutes>>();
