import { useContext, useEffect, useEffectEvent, useState } from 'react';
import { Text, View } from 'react-native';
import { useCrampedWindow } from '#/ui/frame';
import { SaidText, useSaid } from '#/ui/reader';
import { typography } from '#/ui/theme';
import { useChat } from '../../chat/useChat';
import { TileContext } from '../../seams/tileSeams';
import { Avatar } from '../../ui/Avatar';
import { initialOf } from '../../ui/people';
import { themedStyles } from '../../ui/ThemeProvider';
import { useMember } from '../../ui/useMember';
import type { CallState } from '../callState';
import { callStatus } from '../callStatus';
import { CallPage, Control, Controls, PrivacyLine, TalkControls, useRinging } from './parts';

const ENDED_MS = 2500;

/** A call with one person, over everything in the messenger. */
export function CallOverlay() {
  const call = useChat((chat) => chat.callState);
  const { dismissCall } = useChat();
  const { onCallRingback } = useContext(TileContext);
  const { phase, cid } = call;
  const ringback = useEffectEvent((on: boolean) => onCallRingback?.(on));
  useRinging(phase === 'ringing');

  useEffect(() => {
    if (phase !== 'dialing') return;
    ringback(true);
    return () => ringback(false);
  }, [phase]);
  useEffect(() => {
    if (phase !== 'ended') return;
    const timer = setTimeout(dismissCall, ENDED_MS);
    return () => clearTimeout(timer);
  }, [phase, cid]);

  return phase === 'idle' ? null : <Call key={cid} call={call} />;
}

function Call({ call }: { call: CallState }) {
  const styles = useStyles();
  const { phase, peerId, relayOnly } = call;
  const { name: knownName, color } = useMember(peerId ?? '');
  const name = knownName || 'Someone';
  // In half of a phone's screen a large one would push the buttons below the tab bar.
  const face = useCrampedWindow() ? 56 : 112;
  return (
    <CallPage label={`Call with ${name}`} canLeave={phase === 'connecting' || phase === 'connected'}>
      <View style={styles.face}>
        <Avatar label={initialOf(name)} color={color} size={face} radius={face / 2} />
      </View>
      <Text role="heading" numberOfLines={1} style={styles.name}>
        {name}
      </Text>
      {phase === 'connected' ? (
        <Duration call={call} />
      ) : (
        <SaidText style={styles.status}>{callStatus(call, 0)}</SaidText>
      )}
      {phase !== 'ended' && <PrivacyLine isDirect={!relayOnly} />}
      <CallControls phase={phase} />
    </CallPage>
  );
}

function Duration({ call }: { call: CallState }) {
  const styles = useStyles();
  useSaid('Connected');
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, []);
  return (
    <Text role="timer" style={styles.status}>
      {callStatus(call, now)}
    </Text>
  );
}

function CallControls({ phase }: Pick<CallState, 'phase'>) {
  const { acceptCall, declineCall, hangupCall, setCallMuted, setCallSpeaker } = useChat();
  if (phase === 'ringing') {
    return (
      <Controls>
        <Control kind="end" label="Decline" onPress={declineCall} />
        <Control kind="accept" label="Accept" onPress={acceptCall} />
      </Controls>
    );
  }
  if (phase === 'dialing' || phase === 'connecting') {
    return (
      <Controls>
        <Control kind="end" label={phase === 'dialing' ? 'Cancel' : 'End'} onPress={hangupCall} />
      </Controls>
    );
  }
  if (phase !== 'connected') return null;
  return <TalkControls endLabel="End" onEnd={hangupCall} onMute={setCallMuted} onSpeaker={setCallSpeaker} />;
}

const useStyles = themedStyles((theme) => ({
  face: { marginTop: 32, marginBottom: 10 },
  name: { maxWidth: '100%', ...typography.h1, lineHeight: 36, color: theme.text },
  status: { ...typography.body, lineHeight: 22, fontVariant: ['tabular-nums'], color: theme.textSecondary },
}));
