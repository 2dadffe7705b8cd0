import { SaidText } from '#/ui/reader';
import { typography } from '#/ui/theme';
import { useChat } from '../chat/useChat';
import { themedStyles } from './ThemeProvider';
import { useT } from './text';

/** Stands wherever messages are looked for while none can come or go: another phone may have taken this one's place. */
export function NoKeysBanner() {
  const styles = useStyles();
  const t = useT();
  const hasNoKeys = useChat((chat) => chat.bootstrapFailed);
  return (
    hasNoKeys && <SaidText style={styles.banner}>{t('messages.conversation.secure_messaging_isnt_set_up')}</SaidText>
  );
}

const useStyles = themedStyles((theme) => ({
  banner: {
    paddingHorizontal: 18,
    paddingVertical: 10,
    ...typography.small,
    lineHeight: 19,
    color: theme.accentInk,
    backgroundColor: theme.failedBubble,
  },
}));
