import { nativeModule, onNativeEvent } from './module';

export interface IncomingCall {
  /** Rings with the phone's own call screen. */
  showIncomingCall(callId: string, threadId: string | null): void;
  /** Tells the call screen how the call goes on: "connecting", "connected" or "ended". */
  updateCall(callId: string, state: string): void;
  endCall(callId: string, reason: string): void;
  /** The call that was taken on that screen and waits for the app. It stays until `getInitialCall` takes it. */
  peekPendingCall(): Promise<{ cid?: string } | null>;
  /** The call that launched the app or waits for it, and who is calling; answered once. */
  getInitialCall(): Promise<{ cid?: string; from?: string } | null>;
  /** Sends the events that were held back until now. The caller listens already. */
  flushActions(): void;
}

/** What the user did on the phone's call screen. */
export interface CallEvent {
  cid: string;
  /** "open": she only wants to see it. */
  action: 'accept' | 'decline' | 'end' | 'open';
}

export const incomingCall = nativeModule<IncomingCall>('IncomingCall');

export const onCallEvent = (listener: (event: unknown) => void): (() => void) =>
  onNativeEvent('IncomingCall', 'MessagesCallEvent', listener);
