import { nativeModule, onNativeEvent } from './module';

interface IncomingCall {
  /** Rings with the phone's own call screen. */
  showIncomingCall(callId: string, threadId: string | null): void;
  endCall(callId: string, reason: string): void;
  /** The call that was taken on that screen and waits for the app. */
  peekPendingCall(): Promise<{ cid?: string } | null>;
}

export const incomingCall = nativeModule<IncomingCall>('IncomingCall');

export const onCallEvent = (listener: (event: unknown) => void): (() => void) =>
  onNativeEvent('IncomingCall', 'MessagesCallEvent', listener);
