import { Text } from 'react-native';
import { typography } from '#/ui/theme';
import { BottomSheet } from '../ui/BottomSheet';
import { Button, useBottomRoom } from '../ui/kit';
import { SheetActions, SheetMark, SheetText, SheetTitle } from '../ui/sheetParts';
import { themedStyles } from '../ui/ThemeProvider';

interface Props {
  /** Nothing can be backed up before the next sign-in. */
  needsPassword: boolean;
  /** "Got it" replaces a copy that was not unlocked. */
  replacesCopy: boolean;
  onGotIt: () => void;
  onDecline: () => void;
}

/** Asks, once somebody has been saved, whether the backup shall stay on. */
export function FirstSaveBackupSheet({ needsPassword, replacesCopy, onGotIt, onDecline }: Props) {
  const styles = useStyles();
  const bottom = useBottomRoom();
  const title = `Your saved people are ${needsPassword ? 'not backed up' : 'backed up'}`;
  return (
    <BottomSheet title={title} onClose={onDecline} bottomInset={bottom} isFirm>
      <SheetTitle>{title}</SheetTitle>
      <SheetText>
        {needsPassword
          ? 'If you lose this phone or reinstall, they are gone. To back them up, log out, sign in again and open Messages.'
          : 'So if you lose this phone or reinstall, you get them back. There are no phone numbers here to re-import, so without this they would be gone.'}
      </SheetText>
      {!needsPassword && (
        <>
          {replacesCopy && (
            <SheetMark tone="danger">
              This replaces the backup that you did not unlock. Whoever is only in there is gone
            </SheetMark>
          )}
          <SheetMark tone="ok">It is encrypted on this phone before it leaves it</SheetMark>
          <SheetMark tone="ok">It includes the names you gave people, like "Noor, Glasgow"</SheetMark>
          <SheetMark tone="muted" sign="✕">
            Only people you save. Everyone else stays on this phone alone
          </SheetMark>
          <Text style={styles.warning}>
            It can only be unlocked with your password. If you ever reset your password, it cannot be restored.
          </Text>
        </>
      )}
      <SheetActions>
        <Button label="Got it" onPress={onGotIt} />
        <Button kind="ghost" label="Don't back up my people" onPress={onDecline} />
      </SheetActions>
    </BottomSheet>
  );
}

const useStyles = themedStyles((theme) => ({
  warning: {
    marginTop: 12,
    paddingTop: 12,
    ...typography.body,
    lineHeight: 22,
    borderTopWidth: 1,
    borderTopColor: theme.border,
    color: theme.danger,
  },
}));
