import type { ComponentType } from 'react';
import { Text } from 'react-native';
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
import { AppHeader, Lead, Screen } from '../ui/kit';
import { type MessengerRoutes, useMessengerStack } from './routes';

/** In the place of a page that is not built yet: says which one, and leads back. */
const plain = (title: string) =>
  function PlainScreen() {
    const { canGoBack, goBack } = useMessengerStack();
    return (
      <Screen>
        <AppHeader title={title} onBack={canGoBack() ? goBack : undefined} />
        <Lead>
          <Text>This page is not built yet.</Text>
        </Lead>
      </Screen>
    );
  };

/** Every page of the messenger, in the order of registration. */
export const SCREENS: Record<keyof MessengerRoutes, ComponentType> = {
  Home,
  Shouts: ShoutsTab,
  MessagesSettings: plain('Settings'),
  Archived,
  Conversation: ConversationScreen,
  Discovery: DiscoveryScreen,
  MessageRequests: MessageRequestsScreen,
  LinkedDevices: plain('Linked devices'),
  Profile: plain('Profile'),
  Appearance: plain('Appearance'),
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
  PrivacySettings: plain('Privacy'),
  BlockedUsers: plain('Blocked'),
  BackupDetail: plain('Backup'),
  RecoveryPhrase: plain('Recovery phrase'),
  CreateGroup,
  GroupThread,
  GroupDetails,
  Account: plain('Account'),
  NotificationsSettings: plain('Notifications'),
};
