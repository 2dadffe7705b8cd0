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

const FAILURES = {
  wrong: 'Those words did not open your backup. Check them and try again.',
  error: 'That could not be used. Check the words and try again.',
};

/** Takes the twelve words. Where they open the backup, the page below gives way by itself. */
export function PhraseEntry({ onCancel }: { onCancel: () => void }) {
  const styles = useStyles();
  const { restoreWithPhrase } = useBackup();
  const bottom = useBottomRoom();
  const [text, setText] = useState('');
  const [isBusy, setBusy] = useState(false);
  const [failure, setFailure] = useState<string>();
  const canTry = looksLikePhrase(text) && !isBusy;
  useSecureScreen();

  async function unlock() {
    setBusy(true);
    setFailure(undefined);
    const answer = await restoreWithPhrase(text);
    setBusy(false);
    if (answer !== 'ok') setFailure(FAILURES[answer]);
  }

  return (
    <BottomSheet title="Enter your recovery phrase" onClose={onCancel} bottomInset={bottom}>
      <SheetTitle>Enter your recovery phrase</SheetTitle>
      <SheetText>The twelve words, in order. Casing and spacing do not matter.</SheetText>
      <SheetActions>
        <TextField
          {...unlearned}
          aria-label="Recovery phrase"
          placeholder="twelve words"
          autoCapitalize="none"
          multiline
          editable={!isBusy}
          value={text}
          onChangeText={setText}
          style={styles.field}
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
