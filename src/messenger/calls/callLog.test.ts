import { callLabel, callOutcome, formatCallDuration, isMissed } from './callLog';
import type { CallEndReason, CallRole } from './callState';
import { candidateAllowed, icePolicyFor } from './icePolicy';

test.each<[CallRole, CallEndReason, boolean, string]>([
  ['caller', 'hangup', true, 'Outgoing call · 1:05'],
  ['callee', 'peer-hangup', true, 'Incoming call · 1:05'],
  ['callee', 'missed', false, 'Missed voice call'],
  ['callee', 'peer-hangup', false, 'Missed voice call'],
  ['caller', 'no-answer', false, 'No answer'],
  ['caller', 'peer-declined', false, 'Call declined'],
  ['callee', 'declined', false, 'You declined'],
  ['caller', 'busy', false, 'Line busy'],
  ['caller', 'failed', false, 'Call failed'],
  ['caller', 'hangup', false, 'Cancelled call'],
  ['callee', 'hangup', false, 'Missed voice call'],
])('a %s whose call ended with "%s" (connected: %s) reads "%s"', (role, reason, connected, label) => {
  const outcome = callOutcome(role, reason, connected);
  expect(callLabel(role === 'caller' ? 'out' : 'in', outcome, 65900)).toBe(label);
});

test('a call counts as missed where nobody took it, and long calls have no hours', () => {
  expect([isMissed('in', 'missed'), isMissed('in', 'cancelled'), isMissed('out', 'no-answer')]).toEqual([
    true,
    false,
    false,
  ]);
  expect(formatCallDuration(75 * 60000)).toBe('75:00');
});

test('addresses stay on the phone unless the peer was checked', () => {
  expect(icePolicyFor({ verified: true, forceRelay: false })).toBe('all');
  expect(icePolicyFor({ verified: true, forceRelay: true })).toBe('relay');
  expect(icePolicyFor({ verified: false, forceRelay: false })).toBe('relay');
  const lines = [
    '',
    'candidate:1 typ relay raddr',
    'candidate:1 TYP   RELAY',
    'candidate:1 typ host',
    'candidate:1 typ relayed',
  ];
  expect(lines.map((line) => candidateAllowed(line, 'relay'))).toEqual([true, true, true, false, false]);
  expect(lines.every((line) => candidateAllowed(line, 'all'))).toBe(true);
});
