/*
 * Puts the state of a call between two people, or of a group call, into a short text.
 */
import { formatCallDuration } from './callLog';
import type { CallState } from './callState';
import type { GroupCallState } from './groupCallEngine';

const END_REASON_TEXT: Record<NonNullable<CallState['endReason']>, string> = {
  hangup: 'Call ended',
  'peer-hangup': 'Call ended',
  declined: 'Declined',
  'peer-declined': 'Declined',
  busy: 'Busy',
  'no-answer': 'No answer',
  missed: 'Missed call',
  failed: 'Call failed',
};

/** How a call stands, in a few words, or how long it has lasted. */
export function callStatus({ phase, connectedAt, endReason }: CallState, now: number): string {
  switch (phase) {
    case 'idle':
      return '';
    case 'dialing':
      return 'Calling…';
    case 'ringing':
      return 'Incoming call';
    case 'connecting':
      return 'Connecting…';
    case 'connected':
      // Without a start time the duration counts as zero.
      return formatCallDuration(now - (connectedAt ?? now));
    case 'ended':
      return END_REASON_TEXT[endReason ?? 'hangup'];
  }
}

export function groupCallStatus({ phase, connected }: GroupCallState): string {
  if (phase === 'ringing') return 'Incoming group call';
  // `connected` leaves out this phone, hence the one added: two connected members give "3 on the
  // call". With nobody connected yet, the text names no number.
  return connected.length > 0 ? `${connected.length + 1} on the call` : 'Group call';
}
