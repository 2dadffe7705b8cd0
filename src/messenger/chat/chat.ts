import type { CallState } from '../calls/callState';
import type { GroupCallState } from '../calls/groupCallEngine';
import type { LinkedDevice, PendingLink, SafetyNumberResult } from '../core/crypto/manager/linking';
import type { ChatMedia } from '../core/media';
import type {
  BackfillReceiving,
  BackfillSending,
  BackupPerson,
  BlockedEntry,
  CallLogEntry,
  ChatMessage,
  ConversationSummary,
  GroupInviteSummary,
  GroupRecord,
  GroupSummary,
  KeptMedia,
  PersonView,
  ProvenanceKind,
  SafetyState,
  ShoutCardEntry,
  ThreadSubject,
} from './records';

// What screens can ask the chats, and what they can tell them to do. A thread is named by the peer's user id or by the
// group's id. Whatever is asked about an empty id gives the empty answer.

/** State. Screens read it through `useChat(read)`, which renders them again when the result changes. */
interface ChatReads {
  messagesFor(peer: string): readonly ChatMessage[];
  subjectFor(peer: string): ThreadSubject | undefined;
  typingFor(peer: string): boolean;
  isArchived(thread: string): boolean;
  isThreadMuted(thread: string): boolean;
  /** Seconds; 0 is off. */
  timerFor(peer: string): number;
  shoutCardFor(peer: string): ShoutCardEntry | null;

  conversations(): ConversationSummary[];
  requests(): ConversationSummary[];
  isAccepted(peer: string): boolean;

  people(): PersonView[];
  personFor(user: string): PersonView | undefined;
  nameFor(user: string): string | undefined;
  handleFor(user: string): string;
  photoFor(user: string): string | undefined;
  savedForBackup(): BackupPerson[];
  /** Ids of people whom the user has blocked, or saved once and does not any more. */
  removedPeople(): string[];
  blockedList(): BlockedEntry[];
  safetyFor(peer: string): SafetyState;

  groups(): GroupRecord[];
  groupFor(group: string): GroupRecord | undefined;
  groupMessagesFor(group: string): readonly ChatMessage[];
  groupTimerFor(group: string): number;
  groupName(group: string): string;
  groupList(): GroupSummary[];
  groupInvites(): GroupInviteSummary[];
  readonly groupsEnabled: boolean;

  readonly linkRole: 'anchor' | null;
  readonly isAnchorDevice: boolean;
  readonly linkFail: null;
  readonly backfillRecv: BackfillReceiving | null;
  readonly backfillSend: BackfillSending | null;
  /** Nothing can be sent or received: publishing this phone's keys has failed three times, or the relay signed it out. */
  readonly bootstrapFailed: boolean;

  readonly callsAvailable: boolean;
  readonly callState: CallState;
  readonly groupCallState: GroupCallState;
  readonly callForceRelay: boolean;
  callLog(): CallLogEntry[];
}

/** Operations. Only those of `linking` fail when there is no connection. */
export interface ChatActions {
  send(peer: string, text: string, oneTime?: boolean, forwarded?: boolean): void;
  sendMedia(peer: string, media: ChatMedia, oneTime?: boolean, forwarded?: boolean): void;
  /** Sends a failed message again. */
  retry(peer: string, message: string): void;
  /** The content of a photo or voice note; null when it is gone. */
  readMedia(media: KeptMedia): Promise<ChatMedia | null>;
  openOneTime(peer: string, message: string): void;
  openGroupOneTime(group: string, message: string): void;
  /** Null clears it. */
  setSubject(peer: string, subject: string | null): void;
  sendTyping(peer: string): void;
  markRead(peer: string): void;

  archiveThread(thread: string): void;
  unarchiveThread(thread: string): void;
  muteThread(thread: string): void;
  unmuteThread(thread: string): void;
  setTimer(peer: string, seconds: number): void;

  registerPeer(
    peer: string,
    handle: string,
    colorIndex?: number,
    avatar?: string,
    provenance?: ProvenanceKind,
    photo?: string,
  ): void;
  acceptShoutThread(thread: { peerId: string; peerHandle: string; firstMessage?: string; postRef?: string }): void;
  refreshShout(peer: string): void;
  promoteShoutToMessages(peer: string): void;
  acceptRequest(peer: string): void;
  savePerson(user: string, name?: string): void;
  unsavePerson(user: string): void;
  /** Gives the length of the list. */
  restorePeople(people: BackupPerson[]): number;

  blockPeer(peer: string): Promise<void>;
  unblock(peer: string): Promise<void>;
  deleteConversation(peer: string): Promise<void>;
  /** Erases the chats, people and keys of this account on this phone. */
  wipe(): Promise<void>;

  safetyNumber(peer: string): Promise<SafetyNumberResult>;
  /** Does nothing when the peer's key has changed since the safety number was shown. */
  markChecked(peer: string): void;

  sendGroup(group: string, text: string, forwarded?: boolean): void;
  sendGroupMedia(group: string, media: ChatMedia, oneTime?: boolean, forwarded?: boolean): void;
  retryGroupMessage(group: string, message: string): void;
  /** The new group's id, or null when the group is refused. */
  createGroup(members: string[]): string | null;
  addToGroup(group: string, user: string): void;
  removeFromGroup(group: string, user: string): void;
  /** An owner who leaves dissolves the group. */
  leaveGroup(group: string): void;
  transferOwnership(group: string, user: string): void;
  setGroupTimer(group: string, seconds: number): void;
  nameGroup(group: string, name: string): void;
  markGroupRead(group: string): void;
  setGroupsEnabled(on: boolean): void;
  acceptGroupInvite(group: string): void;
  declineGroupInvite(group: string): void;

  placeCall(peer: string): void;
  acceptCall(): void;
  hangupCall(): void;
  declineCall(): void;
  /** Removes an ended call from the screen. */
  dismissCall(): void;
  setCallMuted(on: boolean): void;
  setCallSpeaker(on: boolean): void;
  /** Joins the call that the group has, or else begins one. */
  placeGroupCall(group: string): void;
  /** Takes the call that rings. */
  joinGroupCall(): void;
  /** Leaves the call, or declines it while it rings. */
  hangupGroupCall(): void;
  setGroupCallMuted(on: boolean): void;
  setGroupCallSpeaker(on: boolean): void;

  readonly linking: LinkActions;
  setCallForceRelay(on: boolean): void;
}

/** The account's other devices. Without a connection these fail. */
export interface LinkActions {
  pendingLinks(): Promise<PendingLink[]>;
  approveLink(device: string, code: string, key: string): Promise<boolean>;
  rejectLink(device: string): Promise<void>;
  linkedDevices(): Promise<LinkedDevice[]>;
  removeLinkedDevice(device: string): Promise<void>;
  myLinkCode(): Promise<string | null>;
  linkStatus(): Promise<string>;
  /** Hands this phone's history to another device of the account. */
  startBackfill(device: string): void;
  retryLink(): void;
}

export type Chat = ChatReads & ChatActions;
