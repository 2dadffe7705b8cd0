/*
 * Shows the user's handle with an avatar and lets them decide whether others can search for it.
 * The switch reads and changes its value through `useFindable`, while an effect asks the server
 * for the current value and writes it to the session through `applyFindable`. A flag shared by the
 * effect and the switch keeps a late answer from overwriting a choice just made.
 */
import { useEffect, useRef } from 'react';
import { Text, View } from 'react-native';
import { ignoreFailure } from '#/base/inBackground';
import { typography } from '#/ui/theme';
import { useAuth } from '../chat/AuthProvider';
import { rest } from '../core/rest';
import { useMessengerStack } from '../navigation/routes';
import { Avatar } from '../ui/Avatar';
import { AppHeader, Screen, ScrollView, SectionLabel } from '../ui/kit';
import { Card, ListItem, Note, SwitchRow } from '../ui/kit/rows';
import { avatarColor, initialOf } from '../ui/people';
import { themedStyles } from '../ui/ThemeProvider';
import { useFindable } from './useSwitches';

/** The user's handle, and whether it can be searched for. */
export function Profile() {
  const styles = useStyles();
  const { goBack, navigate } = useMessengerStack();
  const { session, applyFindable } = useAuth();
  const { isFindable, isBusy, change } = useFindable();
  const handle = session?.username ?? 'you';
  const token = session?.session;

  // A ref and not state, because the pending request's callback must see the value at the time the
  // answer arrives, not the one from the render that sent it.
  const hasChanged = useRef(false);

  // Asks once per token, and not at all without a session. A failed request is ignored, so the
  // value already shown stays.
  useEffect(() => {
    if (!token) return;
    rest.getFindable(token).then(({ findable }) => {
      // An answer from before a change is out of date.
      if (!hasChanged.current) applyFindable(findable);
    }, ignoreFailure);
  }, [token]);

  function setFindable(on: boolean) {
    // This check must come before the flag is set: a press that is dropped changes nothing, and
    // marking it as a change would discard a valid answer from the server.
    if (isBusy) return;
    hasChanged.current = true;
    change(on);
  }

  // The remainder keeps the colour index between 0 and 5: a handle of 8 characters gives 2.
  return (
    <Screen>
      <AppHeader title="Your profile" onBack={goBack} />
      <ScrollView contentContainerStyle={styles.column}>
        <View style={styles.identity}>
          <Avatar label={initialOf(handle)} color={avatarColor(handle.length % 6)} size={66} />
          <Text style={styles.change}>Change avatar</Text>
          <Text style={styles.handle}>@{handle}</Text>
          <Text style={styles.verified}>Verified professional</Text>
        </View>
        <SectionLabel>Being found</SectionLabel>
        <Card>
          <SwitchRow label="Findable by handle" value={isFindable} onChange={setFindable} />
        </Card>
        <Note>
          Off, nobody can search for you at all. You can still share your code with anyone you choose, and they'll reach
          you either way.
        </Note>
        <Card>
          <ListItem label="Share your handle" onPress={() => navigate('ShareCode')} />
        </Card>
        <SectionLabel>Handle</SectionLabel>
        <Note>
          Your handle doesn't change. If you need it changed, contact support. Everyone who saved you will lose you.
        </Note>
      </ScrollView>
    </Screen>
  );
}

const useStyles = themedStyles((theme) => ({
  column: { paddingBottom: 28 },
  identity: { alignItems: 'center', gap: 6, paddingTop: 16 },
  change: { ...typography.small, lineHeight: 18, color: theme.accent },
  handle: { ...typography.h3, fontWeight: '700', lineHeight: 26, color: theme.text },
  verified: { ...typography.small, lineHeight: 18, color: theme.ok },
}));
