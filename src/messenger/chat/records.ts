import type { CallDirection, CallOutcome } from '../calls/callLog';
import type { GroupRecord, GroupUpdate, SenderKeyDistribution } from '../core/envelope';
import type { ChatMedia } from '../core/media';
import type { Status } from '../core/messages';
import type { ShoutCard } from '../seams/tileSeams';

// What the chats keep on the phone, and what screens get to see of it. Times are milliseconds by the phone's clock.

/** A photo or voice note as a row stores it. `readMedia` reads its content from the file. */
export interface KeptMedia extends Omit<ChatMedia, 'b64'> {
  file: string;
  /** In bytes. */
  size: number;
}

/** One row of a conversation. Flags that are not set are absent. */
export interface ChatMessage {
  id: string;
  text: string;
  /** Written by this account, on any of its devices. */
  out: boolean;
  /** When it came to this phone, or was written on it. Order, unread marks and timers go by it. */
  ts: number;
  /** When the sender's phone sent it, by the relay's clock. This time is shown. */
  sentAt?: number;
  /** On own rows only. */
  status?: Status;
  media?: KeptMedia;
  oneTime?: true;
  /** A one-time row that was opened: text and media are gone. */
  spent?: true;
  expiresAt?: number;
  forwarded?: true;
  /** The peer's key changed; messages could not be opened; messages from before this phone. */
  system?: 'phoneChanged' | 'undecryptable' | 'prePhone';
  /** How many messages an "undecryptable" row stands for. */
  count?: number;
  /** The relay gave up on the message. */
  permanent?: true;
  call?: { direction: CallDirection; outcome: CallOutcome; durationMs: number };
  /** Who wrote it, in groups. */
  sender?: string;
  /** On own rows in groups: the members whose phones have it, and those who read it. */
  deliveredTo?: string[];
  readBy?: string[];
  /** Own rows in groups: whose phones have not said that they have it; the text as it left for them, and its key. */
  unconfirmed?: { by: string[]; envelope?: string; key?: SenderKeyDistribution };
  /** The Shout post that this message answers, for as long as it may have to be sent again. */
  postRef?: string;
}

/** Handle, colour and pictures of a user. */
export interface PeerEntry {
  /** "@" and the handle, or "Someone". */
  handle: string;
  colorIndex: number;
  avatar?: string;
  photo?: string;
}

export type ProvenanceKind = 'shout' | 'they-first' | 'handle';
export interface ProvenanceNote {
  kind: ProvenanceKind;
  at: number;
}

export interface PersonRecord {
  userId: string;
  handle: string;
  colorIndex: number;
  avatar?: string;
  firstContactAt: number;
  lastTalkedAt: number;
  saved?: boolean;
  savedAt?: number;
  name?: string;
  provenance?: ProvenanceNote;
}

export interface ThreadSubject {
  origin: 'hand' | 'shout';
  subject: string | null;
  ref?: string;
  ts: number;
  by: 'me' | 'them';
}

export type ShoutCardEntry = ShoutCard & { postRef: string; resolvedAt: number };

export interface SafetyRecord {
  /** When the safety words were compared. */
  checkedAt?: number;
  /** When the peer's key changed, oldest first. */
  changes?: number[];
}

export interface BlockRecord {
  handle: string;
  blockedAt: number;
  /** The back end has not been told yet. */
  untold?: true;
}

export interface ConversationSummary {
  userId: string;
  handle: string;
  initial: string;
  colorIndex: number;
  avatar?: string;
  preview: string;
  /** Absent for plain text. */
  previewKind?: PreviewKind;
  /** "HH:MM" */
  time: string;
  ts: number;
  shownAt: number;
  unread: number;
  lastInbound: boolean;
  lastOut: boolean;
  lastStatus?: Status;
  fromShout: boolean;
}

export type PreviewKind =
  'prePhone' | 'undecryptable' | 'spent' | 'voiceOnce' | 'photoOnce' | 'messageOnce' | 'voice' | 'photo';

export interface GroupSummary {
  id: string;
  name: string;
  memberCount: number;
  /** At most four of the others. */
  memberIds: string[];
  isOwner: boolean;
  preview: string;
  /** "HH:MM", or nothing without messages. */
  time: string;
  ts: number;
  shownAt: number;
  unread: number;
  lastOut: boolean;
}

export interface GroupInviteSummary {
  id: string;
  owner: string;
  memberCount: number;
}

export interface BlockedEntry {
  peerId: string;
  handle: string;
  blockedAt: number;
}

export interface PersonView {
  userId: string;
  handle: string;
  name?: string;
  initial: string;
  colorIndex: number;
  avatar?: string;
  saved: boolean;
  /** Only from `personFor`. */
  savedAt?: number;
  lastTalkedAt: number;
  safety: 'checked' | 'unchecked';
  provenance?: ProvenanceNote;
}

export interface BackupPerson {
  userId: string;
  handle: string;
  name?: string;
  provenance?: ProvenanceNote;
  firstContactAt: number;
  saved: true;
  savedAt?: number;
}

export interface SafetyState {
  state: 'checked' | 'unchecked';
  checkedAt?: number;
  changes: number[];
}

export interface CallLogEntry {
  id: string;
  peerId: string;
  direction: CallDirection;
  outcome: CallOutcome;
  ts: number;
  shownAt: number;
  durationMs: number;
}

export interface BackfillReceiving {
  total: number;
  received: number;
}

export interface BackfillSending {
  deviceId: string;
  total: number;
  sent: number;
}

/** A change that this account made to a group, and whom it concerns: the last one, and each removal. */
export interface ToldGroupChange {
  update: GroupUpdate;
  receivers: string[];
}

export type { GroupRecord, GroupUpdate };
