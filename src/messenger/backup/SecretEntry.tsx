import { useState } from 'react';
import { unlearned } from '#/ui/kit/unlearned';
import { SaidText } from '#/ui/reader';
import { typography } from '#/ui/theme';
import { BottomSheet } from '../ui/BottomSheet';
import { Button, TextField, useBottomRoom } from '../ui/kit';
import { SheetActions, SheetText, SheetTitle } from '../ui/sheetParts';
import { themedStyles } from '../ui/ThemeProvider';
import { useSecureScreen } from '../ui/useSecureScreen';
import { useBackup } from './BackupProvider';
import { looksLikePhrase } from './phrase';

const TEXTS = {
  phrase: {
    title: 'Enter your recovery phrase',
    text: 'The twelve words, in order. Casing and spacing do not matter.',
    label: 'Recovery phrase',
    placeholder: 'twelve words',
    wrong: 'Those words did not open your backup. Check them and try again.',
    error: 'That could not be used. Check the words and try again.',
  },
  password: {
    title: 'Enter your password',
    text: 'If it was changed or reset, the backup may still open with the one before.',
    label: 'Password',
    placeholder: 'password',
    wrong: 'That password did not open your backup. Check it, or try the one that you had before.',
    error: 'That could not be used. Check the password and try again.',
  },
};

export type Secret = keyof typeof TEXTS;

/** Takes the twelve words, or a password. Where it opens the backup, the page below gives way by itself. */
export function SecretEntry({ kind, onCancel }: { kind: Secret; onCancel: () => void }) {
  const styles = useStyles();
  const { restoreWithPhrase, restoreWithPassword } = useBackup();
  const bottom = useBottomRoom();
  const [text, setText] = useState('');
  const [isBusy, setBusy] = useState(false);
  const [failure, setFailure] = useState<string>();
  const isPhrase = kind === 'phrase';
  const canTry = (isPhrase ? looksLikePhrase(text) : text !== '') && !isBusy;
  const texts = TEXTS[kind];
  useSecureScreen();

  async function unlock() {
    setBusy(true);
    setFailure(undefined);
    const answer = await (isPhrase ? restoreWithPhrase(text) : restoreWithPassword(text));
    setBusy(false);
    if (answer !== 'ok') setFailure(texts[answer]);
  }

  return (
    <BottomSheet title={texts.title} onClose={onCancel} bottomInset={bottom}>
      <SheetTitle>{texts.title}</SheetTitle>
      <SheetText>{texts.text}</SheetText>
      <SheetActions>
        <TextField
          {...unlearned}
          aria-label={texts.label}
          placeholder={texts.placeholder}
          autoCapitalize="none"
          multiline={isPhrase}
          secureTextEntry={!isPhrase}
          editable={!isBusy}
          value={text}
          onChangeText={setText}
          onSubmitEditing={() => canTry && void unlock()}
          style={isPhrase && styles.field}
        />
        {failure && <SaidText style={styles.failure}>{failure}</SaidText>}
        <Button label={isBusy ? 'Unlocking' : 'Unlock my people'} disabled={!canTry} onPress={() => void unlock()} />
        <Button kind="ghost" label="Cancel" onPress={onCancel} />
      </SheetActions>
    </BottomSheet>
  );
}

const useStyles = themedStyles((theme) => ({
  field: { minHeight: 92, textAlignVertical: 'top' },
  failure: { marginHorizontal: 18, marginTop: 10, ...typography.small, lineHeight: 19, color: theme.danger },
}));
