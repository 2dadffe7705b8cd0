import { useState } from 'react';
import { useClock } from '#/ui/useClock';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../navigation/routes';
import { BottomSheet } from '../ui/BottomSheet';
import { AppHeader, Button, Lead, Screen, ScrollView, SectionLabel, useBottomRoom } from '../ui/kit';
import { Card, ListItem, Note, SwitchRow } from '../ui/kit/rows';
import { SheetActions, SheetMark, SheetText, SheetTitle } from '../ui/sheetParts';
import { useBackup } from './BackupProvider';
import { timeSince } from './since';

type Question = 'off' | 'replace' | 'phraseOnly' | 'password';

/** What the backup holds, and what opens it. */
export function BackupDetail() {
  const { goBack, navigate } = useMessengerStack();
  const backup = useBackup();
  const count = useChat((chat) => chat.savedForBackup().length);
  const [question, setQuestion] = useState<Question>();
  const { enabled, lastBackedUpAt, needsPassword, isCopyLocked, hasRecoveryPhrase, phraseOnly } = backup;
  const now = useClock(lastBackedUpAt);
  let state = 'Not backed up yet';
  if (needsPassword) state = 'Not backed up yet. To start it, log out, sign in again and open Messages.';
  else if (lastBackedUpAt !== undefined) state = `Last backed up ${timeSince(lastBackedUpAt, now, 'just now')}`;

  let isOn = 'Off, they only exist on this phone.';
  if (enabled) isOn = 'On, encrypted before it leaves this phone.';
  else if (isCopyLocked) isOn = 'Off. The backup that you did not unlock stays until a new one replaces it.';

  function flip(on: boolean) {
    if (on && !isCopyLocked) backup.enableBackup();
    else setQuestion(on ? 'replace' : 'off');
  }

  return (
    <Screen>
      <AppHeader title="Backup" onBack={goBack} />
      <ScrollView contentContainerStyle={{ paddingBottom: 28 }}>
        <Lead>{state}</Lead>
        <Card>
          <SwitchRow label="Back up my saved people" sub={isOn} value={enabled} onChange={flip} />
        </Card>
        <SectionLabel>What is in it</SectionLabel>
        <Card>
          <ListItem label="Your saved people" sub={`${count === 1 ? 'One' : count} right now.`} />
          <ListItem label="The names you gave them" sub={'Like "Noor, Glasgow".'} />
          <ListItem label="How you know them" sub="And when you first spoke." />
        </Card>
        <SectionLabel>What is not</SectionLabel>
        <Card>
          <ListItem label="Your messages" sub="Never backed up, anywhere." />
          <ListItem
            label="People you only talked to"
            sub="They stay on this phone and go when you delete the conversation."
          />
          <ListItem label="Your safety checks" sub="A new phone starts unchecked, which is correct." />
        </Card>
        {enabled && (
          <>
            <SectionLabel>If you lose your password</SectionLabel>
            <Card>
              <ListItem
                label="Recovery phrase"
                sub="Twelve words. The only other way back in."
                value={hasRecoveryPhrase ? 'Set' : 'Show'}
                onPress={() => navigate('RecoveryPhrase')}
              />
              {hasRecoveryPhrase &&
                (phraseOnly ? (
                  <ListItem
                    label="Password unlock is off"
                    sub="Only your recovery phrase opens this backup. Add password unlock again to put us back in the trust path."
                    onPress={() => setQuestion('password')}
                  />
                ) : (
                  <ListItem
                    label="Advanced: unlock with the recovery phrase only"
                    sub="Takes us out of the trust path. No password unlock, and no way back if you lose the words."
                    onPress={() => setQuestion('phraseOnly')}
                  />
                ))}
            </Card>
          </>
        )}
        <Note>
          Your backup is encrypted on this phone before it leaves it, and it is unlocked by your password. Resetting
          your password means it cannot be restored, unless you kept the recovery phrase.
        </Note>
      </ScrollView>
      {question && <QuestionSheet question={question} onClose={() => setQuestion(undefined)} />}
    </Screen>
  );
}

function QuestionSheet({ question, onClose }: { question: Question; onClose: () => void }) {
  const { enableBackup, disableBackup, giveUpCopy, unlockCopy, switchToPhraseOnly, addPasswordUnlock } = useBackup();
  const bottomInset = useBottomRoom();
  const then = (act: () => unknown) => () => {
    onClose();
    void act();
  };

  if (question === 'off') {
    return (
      <BottomSheet title="Turn the backup off?" onClose={onClose} bottomInset={bottomInset}>
        <SheetTitle>Turn the backup off?</SheetTitle>
        <SheetText>Your saved people will only exist on this phone.</SheetText>
        <SheetMark tone="danger">The copy already stored is deleted now</SheetMark>
        <SheetMark tone="danger">Reinstalling means starting with nobody</SheetMark>
        <SheetMark tone="muted" sign="i">
          There are no phone numbers to re-import them from
        </SheetMark>
        <SheetActions>
          <Button label="Keep the backup on" onPress={onClose} />
          <Button kind="danger" label="Turn it off and delete the copy" onPress={then(disableBackup)} />
        </SheetActions>
      </BottomSheet>
    );
  }
  if (question === 'replace') {
    const replace = () => {
      giveUpCopy();
      enableBackup();
    };
    return (
      <BottomSheet title="Turn the backup on?" onClose={onClose} bottomInset={bottomInset}>
        <SheetTitle>Turn the backup on?</SheetTitle>
        <SheetMark tone="danger">
          This replaces the backup that you did not unlock. Whoever is only in there is gone
        </SheetMark>
        <SheetActions>
          <Button label="Unlock it first" onPress={then(unlockCopy)} />
          <Button kind="danger" label="Replace it" onPress={then(replace)} />
        </SheetActions>
      </BottomSheet>
    );
  }
  if (question === 'phraseOnly') {
    return (
      <BottomSheet title="Unlock with the recovery phrase only?" onClose={onClose} bottomInset={bottomInset}>
        <SheetTitle>Unlock with the recovery phrase only?</SheetTitle>
        <SheetText>Your password will no longer open this backup. Only your twelve words will.</SheetText>
        <SheetMark tone="ok">A live compromise of our systems cannot open your backup.</SheetMark>
        <SheetMark tone="danger">There is no seamless restore. A new phone will ask for your twelve words.</SheetMark>
        <SheetMark tone="danger">If you lose the words, your people are gone, with no other way in.</SheetMark>
        <SheetActions>
          <Button label="Keep my password unlock" onPress={onClose} />
          <Button kind="danger" label="Switch to phrase only" onPress={then(switchToPhraseOnly)} />
        </SheetActions>
      </BottomSheet>
    );
  }
  return (
    <BottomSheet title="Add password unlock again?" onClose={onClose} bottomInset={bottomInset}>
      <SheetTitle>Add password unlock again?</SheetTitle>
      <SheetText>
        Your password will be able to open this backup again. That puts us back in the trust path: a live compromise of
        our systems could then open it.
      </SheetText>
      <SheetActions>
        <Button label="Keep it phrase only" onPress={onClose} />
        <Button kind="ghost" label="Add password unlock" onPress={then(addPasswordUnlock)} />
      </SheetActions>
    </BottomSheet>
  );
}
