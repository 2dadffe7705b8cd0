import type { ComponentType } from 'react';
import { Text } from 'react-native';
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
  Home: plain('Messages'),
  Shouts: plain('Shout answers'),
  MessagesSettings: plain('Settings'),
  Archived: plain('Archived'),
  Conversation: plain('Conversation'),
  Discovery: plain('Find by handle'),
  MessageRequests: plain('Requests'),
  LinkedDevices: plain('Linked devices'),
  Profile: plain('Profile'),
  Appearance: plain('Appearance'),
  HandoffLanding: plain('Messages'),
  SignIn: plain('Sign in'),
  PickUsername: plain('Handle'),
  NotificationsPrimer: plain('Notifications'),
  SetSubject: plain('Subject'),
  ContactInfo: plain('Contact'),
  VerifySafetyNumber: plain('Safety words'),
  Report: plain('Report'),
  SelectReportMessages: plain('Select messages'),
  DisappearingMessages: plain('Disappearing messages'),
  MessageRequestDetail: plain('Request'),
  InviteQR: plain('Invite'),
  ShareCode: plain('My code'),
  PrivacySettings: plain('Privacy'),
  BlockedUsers: plain('Blocked'),
  BackupDetail: plain('Backup'),
  RecoveryPhrase: plain('Recovery phrase'),
  CreateGroup: plain('New group'),
  GroupThread: plain('Group'),
  GroupDetails: plain('Group'),
  Account: plain('Account'),
  NotificationsSettings: plain('Notifications'),
};
