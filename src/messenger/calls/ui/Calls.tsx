import { useContext, useEffect, useEffectEvent } from 'react';
import { useChat } from '../../chat/useChat';
import { type CallPhase, TileContext } from '../../seams/tileSeams';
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
  const { onCallPhase } = useContext(TileContext);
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
