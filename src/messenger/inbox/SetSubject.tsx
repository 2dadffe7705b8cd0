import { type RouteProp, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { typography } from '#/ui/theme';
import { useChat } from '../chat/useChat';
import { type MessengerRoutes, useMessengerStack } from '../navigation/routes';
import { AppHeader, Button, Chip, Form, Lead, Screen, TextField } from '../ui/kit';
import { themedStyles } from '../ui/ThemeProvider';
import { useT } from '../ui/text';

export const MAX_SUBJECT_LENGTH = 80;
export const SUBJECT_SUGGESTIONS = ['A client', 'Touring', 'Sharing a place', 'Check-in buddy', 'Work'];

/** One line above a conversation, so that both know weeks later what it was about. */
export function SetSubject() {
  const styles = useStyles();
  const t = useT();
  const { goBack } = useMessengerStack();
  const { params } = useRoute<RouteProp<MessengerRoutes, 'SetSubject'>>();
  const { setSubject } = useChat();
  const [text, setText] = useState(params.current ?? '');

  const save = () => {
    setSubject(params.peerId, text.trim() || null);
    goBack();
  };
  return (
    <Screen>
      <AppHeader title={t('messages.setSubject.title')} onBack={goBack} />
      <Form style={styles.column}>
        <Text role="heading" style={styles.title}>
          {t('messages.setSubject.whats_this_about')}
        </Text>
        <Lead>{t('messages.setSubject.one_line_so_you_both')}</Lead>
        <TextField
          aria-label={t('messages.setSubject.title')}
          placeholder={t('messages.setSubject.a_client_a_room_a')}
          autoFocus
          maxLength={MAX_SUBJECT_LENGTH}
          returnKeyType="done"
          value={text}
          onChangeText={setText}
          onSubmitEditing={save}
        />
        <View style={styles.chips}>
          {SUBJECT_SUGGESTIONS.map((suggestion) => (
            <Chip key={suggestion} label={suggestion} onPress={() => setText(suggestion)} />
          ))}
        </View>
        <Button label={t('messages.setSubject.set_it')} onPress={save} />
        <Pressable role="button" onPress={goBack} style={({ pressed }) => [styles.skip, pressed && styles.pressed]}>
          <Text style={styles.skipLabel}>{t('messages.setSubject.skip_for_now')}</Text>
        </Pressable>
      </Form>
    </Screen>
  );
}

const useStyles = themedStyles((theme) => ({
  column: { paddingTop: 16, paddingBottom: 20 },
  title: { ...typography.h2, lineHeight: 30, marginHorizontal: 18, color: theme.text },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginHorizontal: 18, marginTop: 14, marginBottom: 8 },
  pressed: { opacity: 0.6 },
  skip: { minHeight: 48, alignItems: 'center', justifyContent: 'center', marginTop: 4 },
  skipLabel: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
}));
