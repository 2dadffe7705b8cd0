import { createContext } from 'react';
import type { MessagesBackupSummary } from '#/api/backupState';
import type { LanguageId } from '#/i18n';
import type { CallLine, CallPhase, InboundThread } from '#/navigation';
import type { CallMedia } from '../calls/callMedia.types';
import type { ChatMedia } from '../core/media';
import type { SignInEnd } from '../core/session';

export type { CallPhase };

/** What is shown of the Shout post that a conversation answers. */
export type ShoutCard = { status: 'live' | 'expired'; typeLabel: string; headline: string } | { status: 'removed' };

export interface CallHandlers {
  /** A call that the phone heard of by a push; its caller may be unknown. */
  onIncomingCallPush(callId: string, caller: string): void;
  onNativeCallAction(callId: string, action: 'accept' | 'decline' | 'end'): void;
}

/**
 * All that the messenger can ask of the app around it. A host may lack any of it: the messenger then leaves out what
 * needs it. Every change of a value makes a new record, so members are read from the present one each time.
 */
export interface TileSeams {
  /** A person can see the messenger: it is in front, no gate lies over it, and the app is not in the background. */
  visible?: boolean;
  /** Hides the messenger and shows the launcher. */
  onClose?(): void;
  inboundThread?: InboundThread;
  onExitToShout?(): void;
  /** Answers from memory and refreshes in the background: a later call may return more. */
  onResolveShoutPost?(postRef: string): ShoutCard | null;
  onSavePhoto?(mime: string, b64: string): Promise<void>;

  startVoiceRecording?(): void;
  stopVoiceRecording?(): Promise<Required<Pick<ChatMedia, 'mime' | 'b64' | 'durationMs'>> | null>;
  cancelVoiceRecording?(): void;
  /** Resolves when the playback has ended. */
  playVoiceNote?(mime: string, b64: string): Promise<void>;
  stopVoiceNote?(): void;

  /** For looking up numbers in the reports of other workers. */
  lookupAppKey?: string;
  onSeeCaveoReports?(number: string): void;

  /** The room that the app's tab bar takes over the messenger, in layout points. */
  bottomBarInset?: number;
  lang?: LanguageId;

  /** How the messenger's sign-in with the main app's token has ended. */
  onSignIn?(end: SignInEnd): void;
  /** Another token of the main app's, for when the messenger's session has ended. */
  newHandoff?(): Promise<string>;
  /** The stored chats were sealed with a key that this build does not have. The host takes the messenger away. */
  onUnreadable?(): void;

  getBackupPassword?(): string | null;
  passwordChangedAt?: number;
  onBackupState?(summary: MessagesBackupSummary): void;

  /** Null when the scan was given up. */
  onScanCode?(): Promise<string | null>;
  displayName?: string;

  /** One more each time the messenger is opened; 0 while it has only been started out of sight. */
  openNonce?: number;
  openConversationPeerId?: string;
  onConversationOpened?(): void;
  inboundShareCode?: string;
  onShareCodeConsumed?(): void;
  onInboundConsumed?(): void;

  /** Null for the messenger's lists. */
  onThreadPresence?(thread: string | null, foreground: boolean): void;
  onBadgeCounts?(messages: number, shoutAnswers: number): void;

  createCallMedia?(): CallMedia;
  registerCallHandlers?(handlers: CallHandlers): void;
  reportIncomingCall?(callId: string, label: string): void;
  updateNativeCall?(callId: string, state: 'connecting' | 'connected' | 'ended', endReason?: string): void;
  /** The host shows the messenger for a call when nothing weightier is in front. */
  onCallPhase?(phase: CallPhase): void;
  /** A call that runs, for the pages that hide it; null without one. */
  onCallLine?(line: CallLine | null): void;
  onCallRing?(on: boolean): void;
  onCallRingback?(on: boolean): void;

  onMuteChanged?(threads: string[]): void;
  onDiagnostic?(name: string, detail: Record<string, unknown>, isError?: boolean): void;
}

export const TileContext = createContext<TileSeams>({});
