import type { CallEndReason, CallRole } from './callState';

export type CallDirection = 'in' | 'out';
export type CallOutcome = 'connected' | 'missed' | 'no-answer' | 'declined' | 'busy' | 'failed' | 'cancelled';

const outcomes: Partial<Record<CallEndReason, CallOutcome>> = {
  missed: 'missed',
  'no-answer': 'no-answer',
  declined: 'declined',
  'peer-declined': 'declined',
  busy: 'busy',
  failed: 'failed',
};

export function callOutcome(role: CallRole, endReason: CallEndReason, connected: boolean): CallOutcome {
  if (connected) return 'connected';
  if (endReason === 'peer-hangup' && role === 'callee') return 'missed';
  return outcomes[endReason] ?? 'cancelled';
}

/** Minutes and seconds; there are no hours. */
export function formatCallDuration(durationMs: number): string {
  const seconds = Math.max(0, Math.floor(durationMs / 1000));
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}

export function callLabel(direction: CallDirection, outcome: CallOutcome, durationMs: number): string {
  const isOut = direction === 'out';
  switch (outcome) {
    case 'connected':
      return `${isOut ? 'Outgoing' : 'Incoming'} call · ${formatCallDuration(durationMs)}`;
    case 'missed':
      return 'Missed voice call';
    case 'no-answer':
      return 'No answer';
    case 'declined':
      return isOut ? 'Call declined' : 'You declined';
    case 'busy':
      return 'Line busy';
    case 'failed':
      return 'Call failed';
    case 'cancelled':
      return isOut ? 'Cancelled call' : 'Missed voice call';
    default:
      return '';
  }
}

export const isMissed = (direction: CallDirection, outcome: CallOutcome): boolean =>
  direction === 'in' && (outcome === 'missed' || outcome === 'no-answer');
