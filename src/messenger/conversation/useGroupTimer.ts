import { showSecureAlert } from '#/ui/modal';
import { useChat } from '../chat/useChat';
import { DISAPPEARING_OPTIONS, groupTimerLabel } from './timers';

/** How long the user's own messages to the group stay. Each member has a timer of their own. */
export function useGroupTimer(group: string) {
  const { setGroupTimer } = useChat();
  const seconds = useChat((chat) => chat.groupTimerFor(group));
  return {
    label: groupTimerLabel(seconds),
    onPress: () =>
      showSecureAlert('Disappearing messages', 'Messages you send to this group disappear from everyone after:', [
        ...DISAPPEARING_OPTIONS.map((option) => ({
          text: option.label,
          onPress: () => setGroupTimer(group, option.seconds),
        })),
        { text: 'Cancel', style: 'cancel' as const },
      ]),
  };
}
