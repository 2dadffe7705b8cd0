import type { ComponentType } from 'react';
import { BackupDetail } from '../backup/BackupDetail';
import { RecoveryPhrase } from '../backup/RecoveryPhrase';
import { ConversationScreen } from '../conversation/ConversationScreen';
import { GroupThread } from '../conversation/GroupThread';
import { ContactInfo } from '../conversation/people/ContactInfo';
import { CreateGroup } from '../conversation/people/CreateGroup';
import { DisappearingMessages } from '../conversation/people/DisappearingMessages';
import { GroupDetails } from '../conversation/people/GroupDetails';
import { Report } from '../conversation/people/Report';
import { SelectReportMessages } from '../conversation/people/SelectReportMessages';
import { VerifySafetyNumber } from '../conversation/people/VerifySafetyNumber';
import { Archived } from '../inbox/Archived';
import { DiscoveryScreen } from '../inbox/DiscoveryScreen';
import { Home } from '../inbox/Home';
import {
  HandoffLanding,
  InviteQR,
  MessageRequestDetail,
  NotificationsPrimer,
  PickUsername,
  SignIn,
} from '../inbox/introduction';
import { MessageRequestsScreen } from '../inbox/MessageRequestsScreen';
import { SetSubject } from '../inbox/SetSubject';
import { ShareCodeScreen } from '../inbox/ShareCodeScreen';
import { ShoutsTab } from '../inbox/ShoutsTab';
import type { MessengerRoutes } from '../navigation/routes';
import { Account } from '../settings/Account';
import { AppearanceScreen } from '../settings/AppearanceScreen';
import { BlockedUsers } from '../settings/BlockedUsers';
import { LinkedDevices } from '../settings/LinkedDevices';
import { MessagesSettings } from '../settings/MessagesSettings';
import { NotificationsSettings } from '../settings/NotificationsSettings';
import { PrivacySettings } from '../settings/PrivacySettings';
import { Profile } from '../settings/Profile';

/** Every page of the messenger, in the order of registration. */
export const SCREENS: Record<keyof MessengerRoutes, ComponentType> = {
  Home,
  Shouts: ShoutsTab,
  MessagesSettings,
  Archived,
  Conversation: ConversationScreen,
  Discovery: DiscoveryScreen,
  MessageRequests: MessageRequestsScreen,
  LinkedDevices,
  Profile,
  Appearance: AppearanceScreen,
  HandoffLanding,
  SignIn,
  PickUsername,
  NotificationsPrimer,
  SetSubject,
  ContactInfo,
  VerifySafetyNumber,
  Report,
  SelectReportMessages,
  DisappearingMessages,
  MessageRequestDetail,
  InviteQR,
  ShareCode: ShareCodeScreen,
  PrivacySettings,
  BlockedUsers,
  BackupDetail,
  RecoveryPhrase,
  CreateGroup,
  GroupThread,
  GroupDetails,
  Account,
  NotificationsSettings,
};
