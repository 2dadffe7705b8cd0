import { useState } from 'react';
import { Text, useWindowDimensions, View } from 'react-native';
import { SaidText } from '#/ui/reader';
import { typography } from '#/ui/theme';
import { showToast } from '#/ui/toast';
import { useMessengerStack } from '../navigation/routes';
import { AppHeader, Button, Lead, Screen, ScrollView, SectionLabel } from '../ui/kit';
import { Note } from '../ui/kit/rows';
import { themedStyles } from '../ui/ThemeProvider';
import { radius } from '../ui/tokens';
import { useBackup } from './BackupProvider';
import { generatePhrase } from './phrase';

const NOT_READY = 'The backup is not ready yet. Turn it on and try again in a moment.';

/** The least width that has room for three of the longest words beside one another, with their numbers. */
const THREE_COLUMNS = 355;

/** Shows a new phrase, this once. It opens the backup only when its owner says that it is written down. */
export function RecoveryPhrase() {
  const styles = useStyles();
  const { goBack, isFocused } = useMessengerStack();
  const { setRecoveryPhrase, hasRecoveryPhrase } = useBackup();
  const window = useWindowDimensions();
  const width = window.width >= THREE_COLUMNS * window.fontScale ? '33.33%' : '50%';
  const [phrase] = useState(generatePhrase);
  const [hadPhrase] = useState(hasRecoveryPhrase);
  const [isBusy, setBusy] = useState(false);
  const [hasFailed, setFailed] = useState(false);

  async function commit() {
    setBusy(true);
    setFailed(false);
    const isSet = await setRecoveryPhrase(phrase);
    setBusy(false);
    setFailed(!isSet);
    // The user may have left the page before the answer came.
    const isOpen = isFocused();
    if (isSet && isOpen) goBack();
    if (!isSet && !isOpen) showToast(NOT_READY);
  }

  return (
    <Screen>
      <AppHeader title="Recovery phrase" onBack={goBack} />
      <ScrollView contentContainerStyle={styles.column}>
        <Lead>Shown once</Lead>
        <Note>
          Write these twelve words down and keep them somewhere safe, off this phone. They are the only way to get your
          people back if you ever reset your password.
        </Note>
        {hadPhrase && <Note>These words are new. Your earlier ones stop working when you confirm these.</Note>}
        <SectionLabel>Your twelve words</SectionLabel>
        <View style={styles.words}>
          {phrase.split(' ').map((word, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the words have their places, and one may come twice.
            <Text key={index} style={[styles.word, { width }]}>
              <Text style={styles.number}>{index + 1} </Text>
              {word}
            </Text>
          ))}
        </View>
        <Note>
          Anyone who has these words and your account can unlock your backup. Do not photograph them, and do not keep
          them in this phone.
        </Note>
        {hasFailed && <SaidText style={styles.failure}>{NOT_READY}</SaidText>}
        <Button
          label={isBusy ? 'Saving' : 'I have written them down'}
          disabled={isBusy}
          onPress={() => void commit()}
        />
        <Button kind="ghost" label="Not now" onPress={goBack} />
      </ScrollView>
    </Screen>
  );
}

const useStyles = themedStyles((theme) => ({
  column: { paddingBottom: 28 },
  words: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    marginHorizontal: 18,
    marginTop: 8,
    paddingVertical: 10,
    paddingHorizontal: 8,
    borderRadius: radius.card,
    backgroundColor: theme.surface,
  },
  word: {
    paddingHorizontal: 4,
    paddingVertical: 8,
    ...typography.body,
    lineHeight: 22,
    fontFamily: 'monospace',
    color: theme.text,
  },
  number: { ...typography.tiny, color: theme.muted },
  failure: { marginHorizontal: 18, marginTop: 14, ...typography.small, lineHeight: 19, color: theme.danger },
}));
