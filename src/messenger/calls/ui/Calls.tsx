import { useContext, useEffect, useEffectEvent } from 'react';
import type { CallLine } from '#/navigation';
import { useChat } from '../../chat/useChat';
import { type CallPhase, TileContext } from '../../seams/tileSeams';
import { callStatus, groupCallStatus } from '../callStatus';
import { CallOverlay } from './CallOverlay';
import { GroupCallOverlay } from './GroupCallOverlay';

/** Calls of both kinds. Everything else in the messenger lies below them. */
export function Calls() {
  const phase = useChat(({ callState, groupCallState }): CallPhase => {
    const phases: string[] = [callState.phase, groupCallState.phase];
    if (phases.some((one) => ['dialing', 'connecting', 'connected'].includes(one))) return 'taken';
    if (phases.includes('ringing')) return 'ringing';
    return callState.phase === 'ended' ? 'ended' : 'none';
  });
  const { hangupCall, hangupGroupCall } = useChat();
  const line = useChat(({ callState, groupCallState }): CallLine | null => {
    if (['dialing', 'connecting', 'connected'].includes(callState.phase)) {
      return { status: (now) => callStatus(callState, now), endLabel: 'End', end: hangupCall };
    }
    if (groupCallState.phase !== 'connected') return null;
    return { status: () => groupCallStatus(groupCallState), endLabel: 'Leave', end: hangupGroupCall };
  });
  const { onCallPhase, onCallLine } = useContext(TileContext);
  const tellLine = useEffectEvent((now: CallLine | null) => onCallLine?.(now));
  useEffect(() => tellLine(line), [line]);
  useEffect(() => () => tellLine(null), []);
  const tell = useEffectEvent((now: CallPhase) => onCallPhase?.(now));
  useEffect(() => tell(phase), [phase]);
  useEffect(() => () => tell('none'), []);
  return (
    <>
      <CallOverlay />
      <GroupCallOverlay />
    </>
  );
}
