/*
 * Looks up one person from a typed handle or a contact code and shows either a card for that
 * person or the reason it failed. Both ways in go through the same useDiscovery state, whose phase
 * decides whether a spinner, the found card or a failure text appears. A code can come from the
 * scanner on this screen or from the route's shareCode parameter, which is redeemed once a session
 * exists. From the card the person is registered as a peer, then saved to contacts or opened in a
 * conversation.
 */
import { type RouteProp, useRoute } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { inBackground } from '#/base/inBackground';
import { BalancedText } from '#/platform/balancedText';
import { SaidText } from '#/ui/reader';
import { typography } from '#/ui/theme';
import { useChat } from '../chat/useChat';
import { type MessengerRoutes, useMessengerStack } from '../navigation/routes';
import { Avatar } from '../ui/Avatar';
import { ScanIcon } from '../ui/icons';
import { AppHeader, Button, Form, Screen } from '../ui/kit';
import { HandleField } from '../ui/kit/HandleField';
import { avatarColor, colorFor, initialOf } from '../ui/people';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { type MessagesKey, useT } from '../ui/text';
import { radius } from '../ui/tokens';
import { useScanCode } from './scanCode';
import { stubFor } from './stubs';
import { useDiscovery } from './useDiscovery';

/**
 * Derived from the hook, so the phases and the found user below stay in step with what it returns.
 */
type Discovery = ReturnType<typeof useDiscovery>;

/** Finds a person by exact handle or by contact code. There is no list to search. */
export function DiscoveryScreen() {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { goBack } = useMessengerStack();
  const { params } = useRoute<RouteProp<MessengerRoutes, 'Discovery'>>();
  const discovery = useDiscovery();
  const scan = useScanCode('messages.discovery.scan_a_code', 'messages.discovery.scanning_a_code_uses_the');
  // The last route code handed to redeem. A ref fits because changing it must not cause a render,
  // while it has to survive renders.
  const redeemed = useRef<string | undefined>(undefined);

  const shareCode = params?.shareCode;
  useEffect(() => {
    // Leaves the ref untouched while there is no session, so the effect can try again when
    // hasSession changes. With code A: no session returns here, session ready redeems A, and a
    // session that drops and comes back finds A in the ref and stops. A different code B still
    // gets through.
    if (!shareCode || !discovery.hasSession || redeemed.current === shareCode) return;
    // Marked before the call and not after its outcome, so a code that fails is not sent again by
    // this effect.
    redeemed.current = shareCode;
    discovery.redeem(shareCode);
  }, [shareCode, discovery.hasSession]);

  const scanCode = async () => {
    const code = await scan();
    // Null from the scanner means there is no code to redeem, and the screen stays as it was.
    if (code !== null) discovery.redeem(code);
  };

  return (
    <Screen>
      <AppHeader title={t('messages.discovery.find_someone')} onBack={goBack} />
      <Form style={styles.column}>
        <BalancedText style={styles.lead}>{t('messages.discovery.you_need_their_exact_handle')}</BalancedText>
        <HandleField
          label={t('messages.discovery.exact_handle')}
          placeholder={t('messages.discovery.exact_handle')}
          returnKeyType="search"
          value={discovery.text}
          onChangeText={discovery.type}
          onSubmitEditing={discovery.search}
        />
        {discovery.phase === 'searching' && <ActivityIndicator color={theme.accent} style={styles.wait} />}
        {discovery.phase === 'found' && discovery.found && (
          <Found user={discovery.found} isOwn={discovery.found.userId === discovery.ownId} />
        )}
        <Failure phase={discovery.phase} />
        <View style={styles.space} />
        <Pressable
          role="button"
          onPress={() => inBackground(scanCode())}
          style={({ pressed }) => [styles.scan, pressed && styles.pressed]}
        >
          <ScanIcon color={theme.accent} size={17} />
          <Text style={styles.scanLabel}>{t('messages.discovery.scan_a_code_instead')}</Text>
        </Pressable>
        <BalancedText style={styles.note}>{t('messages.discovery.a_handle_that_isnt_here')}</BalancedText>
      </Form>
    </Screen>
  );
}

/**
 * The card for a found user. The user's own account gets the card without buttons, so nobody can
 * save or message themselves from here.
 */
function Found({ user, isOwn }: { user: NonNullable<Discovery['found']>; isOwn: boolean }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const stack = useMessengerStack();
  const { registerPeer, savePerson } = useChat();
  const { userId, username = '', avatar, photo } = user;
  // The name the chat gives this id, read separately from the handle; it is what gets saved with
  // the contact.
  const name = useChat((chat) => chat.nameFor(userId));
  const handle = `@${username}`;
  // Shared by both buttons so that the peer is recorded with the same handle, colour and pictures
  // whichever is pressed. The colour is computed from the user id, as it is for the avatar on the
  // card, so the two match.
  const register = () => registerPeer(userId, handle, colorFor(userId), avatar, 'handle', photo);
  return (
    <View style={styles.found}>
      <View style={styles.person}>
        <Avatar label={initialOf(username)} color={avatarColor(colorFor(userId))} size={44} />
        <View style={styles.fill}>
          <Text style={styles.handle}>{handle}</Text>
          <Text style={[styles.small, { color: theme.ok }]}>{t('messages.discovery.verified')}</Text>
        </View>
      </View>
      {!isOwn && (
        <>
          <View style={styles.buttons}>
            <Button
              label={t('messages.discovery.save_to_contacts')}
              onPress={() => {
                // Registering comes before saving, so the chat has been given the peer's details
                // by the time the contact is stored under the same id. Going back comes last and
                // leaves the search.
                register();
                savePerson(userId, name);
                stack.goBack();
              }}
            />
            <Button
              kind="ghost"
              label={t('messages.discovery.message_them')}
              onPress={() => {
                // The peer is registered before the conversation screen opens for that id. The
                // screen is given a stub built from the id and handle, so no existing thread has
                // to be looked up first.
                register();
                stack.navigate('Conversation', { conversation: stubFor(userId, handle, { time: 'now' }) });
              }}
            />
          </View>
          <Text style={styles.small}>{t('messages.discovery.saving_them_tells_them_nothing')}</Text>
        </>
      )}
    </View>
  );
}

/**
 * Title and text for the phases that count as failures and have translated messages. It is partial
 * on purpose of the type: a phase without an entry shows nothing, except the invalid code phase
 * handled in Failure.
 */
const FAILURES: Partial<Record<Discovery['phase'], [title: MessagesKey, text: MessagesKey]>> = {
  notfound: ['messages.discovery.no_user_found', 'messages.discovery.no_account_uses_that_exact'],
  error: ['messages.discovery.couldnt_search', 'messages.discovery.check_your_connection_and_try'],
  ratelimited: ['messages.discovery.slow_down_a_moment', 'messages.discovery.too_many_searches_wait_a'],
};

function Failure({ phase }: Pick<Discovery, 'phase'>) {
  const styles = useStyles();
  const t = useT();
  const keys = FAILURES[phase];
  // Searching, found and other phases without an entry end here. The invalid code phase has no
  // entry either but must pass, since its words are written out below.
  if (!keys && phase !== 'codeinvalid') return null;
  // Phases with an entry have both keys translated in order, title then text. For "notfound" that
  // gives the two no-user messages; for "codeinvalid" keys is undefined, so the optional call
  // yields undefined and the literal pair is used.
  const [title, text] = keys?.map((key) => t(key)) ?? [
    'That code didn’t work',
    'The scanned code is invalid or has been revoked. Ask them for a fresh one, or search by handle.',
  ];
  return (
    <View style={styles.failure}>
      <SaidText style={styles.failureTitle}>{title}</SaidText>
      <SaidText style={styles.failureText}>{text}</SaidText>
    </View>
  );
}

/**
 * Some values depend on each other: the button block's horizontal margin of -18 cancels the card's
 * padding of 18, so its top line runs from edge to edge. The growing spacer takes up free height
 * and pushes the scan row and the note towards the bottom.
 */
const useStyles = themedStyles((theme) => ({
  fill: { flex: 1 },
  column: { gap: 14, paddingHorizontal: 18, paddingTop: 16 },
  lead: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  wait: { marginTop: 12 },
  found: {
    gap: 14,
    padding: 18,
    borderRadius: radius.card,
    borderWidth: 1,
    borderColor: theme.border,
    backgroundColor: theme.surface2,
  },
  person: { flexDirection: 'row', alignItems: 'center', gap: 13 },
  handle: { ...typography.button, lineHeight: 24, color: theme.text },
  small: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  buttons: {
    marginHorizontal: -18,
    paddingTop: 2,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.border,
  },
  failure: { gap: 6, padding: 15, borderRadius: radius.card, backgroundColor: theme.surface2 },
  failureTitle: { ...typography.bodyBold, lineHeight: 22, color: theme.text },
  failureText: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  space: { flexGrow: 1 },
  scan: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: theme.border,
  },
  pressed: { opacity: 0.6 },
  scanLabel: { flex: 1, ...typography.body, lineHeight: 21, color: theme.text },
  note: { ...typography.caption, lineHeight: 18, color: theme.textSecondary },
}));
