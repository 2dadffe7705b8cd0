/*
 * Draws the messenger's introductory pages and two pages about invites and requests, all from the
 * same few pieces: `Page` gives the frame, and `Mark`, `Title` and `Words` fill it. Four of them
 * form a path, each button leading on: `HandoffLanding`, `SignIn`, `PickUsername`,
 * `NotificationsPrimer`, then Home. `InviteQR` and `MessageRequestDetail` lie outside that path.
 * The texts come from translation keys, apart from a few samples and signs and what the route
 * hands to `MessageRequestDetail`. The one piece of state is the handle typed in `PickUsername`,
 * which stays in that page.
 */
import { type RouteProp, useRoute } from '@react-navigation/native';
import { type ReactNode, useState } from 'react';
import { ActivityIndicator, Text, TextInput, View } from 'react-native';
import { typography } from '#/ui/theme';
import { type MessengerRoutes, useMessengerStack } from '../navigation/routes';
import { Avatar } from '../ui/Avatar';
import { AppHeader, Button, Form, Screen } from '../ui/kit';
import { HandleField } from '../ui/kit/HandleField';
import { avatarColor } from '../ui/people';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { type MessagesKey, useT } from '../ui/text';
import { radius } from '../ui/tokens';

// Pages with fixed content that no other page leads to: they read and change nothing.

function Page({ title, children }: { title?: MessagesKey; children: ReactNode }) {
  const styles = useStyles();
  const t = useT();
  const { goBack } = useMessengerStack();
  // Without a title there is no header and so no back button; `HandoffLanding` is shown that way.
  return (
    <Screen>
      {title && <AppHeader title={t(title)} onBack={goBack} />}
      <Form style={styles.column}>{children}</Form>
    </Screen>
  );
}

/**
 * The sign grows with its box: at the usual 52 the font size is about 24, at 60 about 28. It is
 * hidden from screen readers because it is mere decoration.
 */
function Mark({ sign, size = 52 }: { sign: string; size?: number }) {
  const styles = useStyles();
  return (
    <View aria-hidden style={[styles.mark, { width: size, height: size }]}>
      <Text style={{ fontSize: size * 0.47 }}>{sign}</Text>
    </View>
  );
}

function Title({ children }: { children: string }) {
  const styles = useStyles();
  return (
    <Text role="heading" style={styles.title}>
      {children}
    </Text>
  );
}

/**
 * Takes a plain string and one colour. A line that needs another colour uses `styles.words`
 * directly, as `PickUsername` does.
 */
function Words({ children }: { children: string }) {
  const styles = useStyles();
  return <Text style={styles.words}>{children}</Text>;
}

export function HandoffLanding() {
  const { theme } = useTheme();
  const t = useT();
  const { navigate } = useMessengerStack();
  return (
    <Page>
      <Mark sign="🔒" size={60} />
      <Title>{t('messages.onboarding.signing_you_in')}</Title>
      <Words>{t('messages.onboarding.secure_handoff_from_your_other')}</Words>
      <ActivityIndicator color={theme.accent} />
      <Button
        kind="ghost"
        label={t('messages.onboarding.sign_in_manually_instead')}
        onPress={() => navigate('SignIn')}
      />
    </Page>
  );
}

/**
 * The inputs are uncontrolled: what is typed stays in the native fields and never enters this
 * component's state. The button leads on whatever they hold.
 */
export function SignIn() {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { navigate } = useMessengerStack();
  // Each input repeats its visible label as `aria-label`, since a `Text` placed above an input is
  // not tied to it for screen readers.
  return (
    <Page title="messages.onboarding.sign_in">
      <Mark sign="🔒" />
      <Title>{t('messages.onboarding.welcome_back')}</Title>
      <Words>{t('messages.onboarding.sign_in_to_your_account')}</Words>
      <View style={styles.card}>
        <Text style={styles.label}>{t('messages.onboarding.email')}</Text>
        <TextInput
          aria-label={t('messages.onboarding.email')}
          placeholder="name@example.com"
          placeholderTextColor={theme.muted}
          autoCapitalize="none"
          keyboardType="email-address"
          style={styles.input}
        />
        <Text style={styles.label}>{t('messages.onboarding.password')}</Text>
        <TextInput
          aria-label={t('messages.onboarding.password')}
          placeholder="••••••••••"
          placeholderTextColor={theme.muted}
          secureTextEntry
          style={styles.input}
        />
      </View>
      <Button label={t('messages.onboarding.sign_in')} onPress={() => navigate('PickUsername')} />
      <Words>{t('messages.onboarding.uses_your_shared_account_same')}</Words>
    </Page>
  );
}

/**
 * The tick and the line about availability are fixed content. They follow no lookup and stay the
 * same for whatever is typed.
 */
export function PickUsername() {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { navigate } = useMessengerStack();
  const [handle, setHandle] = useState('remy_t');
  // An emptied field would leave a hole in the two sentences that name the handle, so an ellipsis
  // stands in: "ab" shows as "ab", an empty string as "…". The field itself still gets the real
  // value.
  const shown = handle || '…';
  return (
    <Page title="messages.onboarding.choose_a_username">
      <Words>{t('messages.onboarding.this_is_the_only_way')}</Words>
      <View style={styles.field}>
        <HandleField label={t('messages.onboarding.choose_a_username')} value={handle} onChangeText={setHandle}>
          <Text style={{ color: theme.ok }}>✓</Text>
        </HandleField>
      </View>
      <Text style={[styles.words, { color: theme.ok }]}>
        {t('messages.onboarding.handle_is_available', { handle: shown })}
      </Text>
      <Button
        label={t('messages.onboarding.claim_v0', { v0: shown })}
        onPress={() => navigate('NotificationsPrimer')}
      />
    </Page>
  );
}

/**
 * Both buttons lead to Home, and the page itself asks the system for no permission.
 */
export function NotificationsPrimer() {
  const styles = useStyles();
  const t = useT();
  const { navigate } = useMessengerStack();
  // The sentence in the card is put together from three translations so that the middle one can be
  // bold. A space is added before the bold part but none after it, so the third text has to bring
  // its own space or punctuation.
  return (
    <Page title="messages.onboarding.notifications_title">
      <Mark sign="🔔" />
      <Title>{t('messages.onboarding.turn_on_notifications')}</Title>
      <Words>{t('messages.onboarding.so_you_know_when_a')}</Words>
      <View style={styles.card}>
        <Text style={styles.text}>
          {t('messages.onboarding.notifications_say_only')}{' '}
          <Text style={styles.bold}>{t('messages.onboarding.new_message')}</Text>
          {t('messages.onboarding.never_who_its_from_or')}
        </Text>
      </View>
      <Button label={t('messages.onboarding.enable_notifications')} onPress={() => navigate('Home')} />
      <Button kind="ghost" label={t('messages.onboarding.not_now')} onPress={() => navigate('Home')} />
    </Page>
  );
}

/**
 * Cells along each edge of the pattern. The cell styles divide 100% by it too, so the grid still
 * fills its square if it changes, but the corner limits below are written for 11.
 */
const SIDE = 11;
/**
 * Worked out once, when the module loads: 121 booleans, row by row, which is the order in which
 * the wrapping row lays out its cells. Index 25 is row 2, column 3.
 */
const CELLS = Array.from({ length: SIDE * SIDE }, (_, index) => {
  const row = Math.floor(index / SIDE);
  const column = index % SIDE;
  // Three solid blocks of 3 by 3, at the top left, top right and bottom left, recall the finder
  // marks of a QR code. The bottom right has none.
  const isCorner = (row < 3 && (column < 3 || column > 7)) || (row > 7 && column < 3);
  // Elsewhere the position alone decides, so the pattern carries no data: row 3, column 3 gives 15
  // and is dark, row 3, column 4 gives 19 and is light.
  return isCorner || (row * column + row + column) % 3 === 0;
});

export function InviteQR() {
  const styles = useStyles();
  const t = useT();
  // The pattern keeps its own light and dark colours in every theme, and screen readers skip it.
  return (
    <Page title="messages.discoveryRequests.your_invite">
      <View aria-hidden style={styles.pattern}>
        {CELLS.map((isDark, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the pattern never changes.
          <View key={index} style={[styles.cell, isDark && styles.darkCell]} />
        ))}
      </View>
      <Title>{t('messages.discoveryRequests.remyt')}</Title>
      <Words>{t('messages.discoveryRequests.anyone_who_scans_this_can')}</Words>
      <Button kind="ghost" label={t('messages.discoveryRequests.share_link')} />
      <Words>{t('messages.discoveryRequests.the_link_carries_only_your')}</Words>
    </Page>
  );
}

export function MessageRequestDetail() {
  const styles = useStyles();
  const t = useT();
  const { goBack } = useMessengerStack();
  // The page looks nothing up: all it shows of the sender comes with the route. The params are
  // taken apart at once, so opening the page without them would throw.
  const { params } = useRoute<RouteProp<MessengerRoutes, 'MessageRequestDetail'>>();
  const { handle, initial, colorIndex, preview } = params;
  return (
    <Page title="messages.discoveryRequests.message_request">
      <View style={styles.centred}>
        <Avatar label={initial} color={avatarColor(colorIndex)} size={60} />
      </View>
      <Title>{handle}</Title>
      <Words>{t('messages.discoveryRequests.wants_to_message_you')}</Words>
      <View style={styles.bubble}>
        <Text style={styles.text}>{preview}</Text>
      </View>
      <Words>{t('messages.discoveryRequests.they_cant_tell_whether_youve')}</Words>
      <View style={styles.answers}>
        <View style={styles.answer}>
          <Button kind="danger" label={t('messages.discoveryRequests.block')} onPress={goBack} />
        </View>
        <View style={styles.answer}>
          <Button label={t('messages.discoveryRequests.accept')} onPress={goBack} />
        </View>
      </View>
      <Words>{t('messages.discoveryRequests.accepting_lets_them_message_you')}</Words>
    </Page>
  );
}

/**
 * In `answers`, the row's padding of 9 and each half's margin of -9 cancel out at the outer edges,
 * while the two halves overlap by 18 in the middle. There the margins of the two buttons share one
 * gap instead of adding up. In `pattern`, 168 less 12 of padding on both sides leaves 144, about
 * 13 for each of the 11 cells.
 */
const useStyles = themedStyles((theme) => ({
  column: { gap: 10, paddingTop: 24, paddingBottom: 24, alignItems: 'stretch' },
  mark: {
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 16,
    backgroundColor: theme.accent,
  },
  title: { ...typography.h2, lineHeight: 30, textAlign: 'center', color: theme.text },
  card: { gap: 8, marginHorizontal: 18, padding: 15, borderRadius: radius.card, backgroundColor: theme.surface },
  field: { marginHorizontal: 18 },
  words: { marginHorizontal: 28, ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  centred: { alignItems: 'center' },
  // The kit's buttons bring margins of their own.
  answers: { flexDirection: 'row', paddingHorizontal: 9 },
  answer: { flex: 1, marginHorizontal: -9 },
  label: { ...typography.small, lineHeight: 19, marginHorizontal: 4, color: theme.textSecondary },
  input: { minHeight: 48, paddingHorizontal: 8, ...typography.body, color: theme.text },
  text: { ...typography.body, lineHeight: 22, color: theme.text },
  bold: { fontWeight: '700' },
  bubble: {
    alignSelf: 'flex-start',
    maxWidth: '85%',
    marginHorizontal: 18,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: 16,
    backgroundColor: theme.bubbleIn,
  },
  pattern: {
    width: 168,
    height: 168,
    alignSelf: 'center',
    flexDirection: 'row',
    flexWrap: 'wrap',
    padding: 12,
    borderRadius: radius.card,
    backgroundColor: '#ffffff',
  },
  cell: { width: `${100 / SIDE}%`, height: `${100 / SIDE}%`, backgroundColor: '#efeae2' },
  darkCell: { backgroundColor: '#17141c' },
}));
