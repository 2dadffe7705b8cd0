import { type ReactNode, useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { ignoreFailure } from '#/base/inBackground';
import { BalancedText } from '#/platform/balancedText';
import { SaidText } from '#/ui/reader';
import { typography } from '#/ui/theme';
import { USERNAME_MAX } from '#/ui/usernames';
import { useAuth } from '../chat/AuthProvider';
import { records } from '../core/recordStore';
import { Button, Chip, Form, Screen } from '../ui/kit';
import { HandleField } from '../ui/kit/HandleField';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import { CHECK_LABELS } from './handles';
import { OnceSeen } from './OnceSeen';
import { useHandlePicker } from './useHandlePicker';

/** Shows the choice of a handle until the account has one. */
export function HandleGate({ children }: { children: ReactNode }) {
  const { session } = useAuth();
  const isNeeded = session !== null && !session.username;
  if (!isNeeded) return children;
  return (
    <OnceSeen>
      <FirstRunHandle />
    </OnceSeen>
  );
}

type Picker = ReturnType<typeof useHandlePicker>;

function FirstRunHandle() {
  const styles = useStyles();
  const t = useT();
  const picker = useHandlePicker();
  return (
    <Screen>
      <View style={styles.bar}>
        <Text style={styles.caption}>
          {t(
            picker.claimed ? 'messages.handle.kestrava_messages' : 'messages.handle.kestrava_messages_2',
          ).toUpperCase()}
        </Text>
      </View>
      {picker.claimed ? <HandleSet handle={picker.claimed} /> : <Choose picker={picker} />}
    </Screen>
  );
}

function Choose({ picker }: { picker: Picker }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { check, handle, isBusy } = picker;
  const label = CHECK_LABELS[check];
  const canClaim = check === 'available' && !isBusy;
  return (
    <Form style={styles.column}>
      <Text role="heading" style={styles.title}>
        {t('messages.handle.pick_a_handle')}
      </Text>
      <BalancedText style={styles.lead}>{t('messages.handle.this_is_the_only_name')}</BalancedText>
      <HandleField
        label={t('messages.handle.handle')}
        placeholder={t('messages.handle.handle')}
        autoFocus
        maxLength={USERNAME_MAX + 2}
        value={picker.text}
        onChangeText={picker.setText}
        onSubmitEditing={picker.claim}
      >
        {check === 'checking' && <ActivityIndicator size="small" color="#8f8899" />}
        {label && <SaidText style={[styles.check, check === 'available' && styles.available]}>{t(label)}</SaidText>}
      </HandleField>
      <BalancedText style={styles.hint}>{t('messages.handle.letters_and_numbers_3_to')}</BalancedText>
      <View style={styles.chips}>
        {picker.offers.map((offer, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two of them may be the same word.
          <Chip key={`${offer} ${index}`} label={`@${offer}`} onPress={() => picker.setText(offer)} />
        ))}
        <Chip isDashed label={t('messages.handle.surprise_me')} onPress={picker.surprise} />
      </View>
      <View style={styles.space} />
      <Pressable
        role="button"
        aria-busy={isBusy}
        disabled={!canClaim}
        onPress={picker.claim}
        style={({ pressed }) => [styles.claim, !canClaim && styles.off, pressed && styles.pressed]}
      >
        {isBusy ? (
          <ActivityIndicator aria-hidden color={theme.accentInk} />
        ) : (
          <Text style={[styles.claimLabel, !canClaim && styles.offLabel]}>
            {t('messages.handle.use_handle', { handle: handle || '…' })}
          </Text>
        )}
      </Pressable>
    </Form>
  );
}

function HandleSet({ handle }: { handle: string }) {
  const styles = useStyles();
  const t = useT();
  const { applyUsername } = useAuth();
  const [isOpening, setOpening] = useState(false);

  const openCode = async () => {
    if (isOpening) return;
    setOpening(true);
    const isKept = await records.savePlain('openShareCodeOnce', true).then(
      () => true,
      (error) => {
        ignoreFailure(error);
        return false;
      },
    );
    setOpening(false);
    if (isKept) applyUsername(handle);
  };

  return (
    <Form style={[styles.column, styles.setColumn]}>
      <View aria-hidden style={styles.seal}>
        <Text style={styles.sealMark}>✓</Text>
      </View>
      <Text role="heading" style={styles.handle} adjustsFontSizeToFit numberOfLines={1}>
        @{handle}
      </Text>
      <Text style={[styles.lead, styles.centred]}>{t('messages.handle.thats_you_share_it_with')}</Text>
      <View style={styles.box}>
        <Text style={styles.boxTitle}>{t('messages.handle.this_one_sticks')}</Text>
        <Text style={styles.boxText}>{t('messages.handle.your_handle_doesnt_change_if')}</Text>
      </View>
      <View style={styles.space} />
      <View style={styles.buttons}>
        <Button label={t('messages.handle.open_messages')} onPress={() => applyUsername(handle)} />
        <Button kind="ghost" label={t('messages.handle.show_me_my_share_code')} onPress={() => void openCode()} />
      </View>
    </Form>
  );
}

const useStyles = themedStyles((theme) => ({
  bar: {
    minHeight: 42,
    alignItems: 'center',
    justifyContent: 'center',
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: '#262130',
    backgroundColor: '#141118',
  },
  caption: { ...typography.tiny, lineHeight: 16, letterSpacing: 2, color: theme.faint },
  column: { gap: 14, paddingHorizontal: 22, paddingTop: 28, paddingBottom: 20 },
  setColumn: { alignItems: 'center', paddingTop: 44 },
  title: { fontSize: 25, lineHeight: 33, fontWeight: '700', color: theme.text },
  lead: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  centred: { textAlign: 'center' },
  check: { flexShrink: 1, maxWidth: '45%', ...typography.tiny, fontWeight: '600', lineHeight: 16, color: theme.danger },
  available: { color: theme.ok },
  hint: { ...typography.caption, lineHeight: 18, color: theme.textSecondary },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  pressed: { opacity: 0.7 },
  space: { flexGrow: 1 },
  claim: {
    minHeight: 52,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 16,
    borderRadius: 14,
    backgroundColor: theme.accent,
  },
  off: { backgroundColor: '#241f2d' },
  claimLabel: { ...typography.button, lineHeight: 23, textAlign: 'center', color: theme.accentInk },
  offLabel: { color: theme.faint },
  seal: {
    width: 52,
    height: 52,
    borderRadius: 26,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderColor: theme.ok,
  },
  sealMark: { fontSize: 24, lineHeight: 30, color: theme.ok },
  handle: {
    alignSelf: 'stretch',
    fontSize: 34,
    lineHeight: 44,
    fontWeight: '700',
    textAlign: 'center',
    color: theme.text,
  },
  box: { alignSelf: 'stretch', gap: 4, paddingLeft: 14, borderLeftWidth: 2, borderLeftColor: theme.accent },
  boxTitle: { ...typography.bodyBold, lineHeight: 22, color: theme.text },
  boxText: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  buttons: { alignSelf: 'stretch', marginHorizontal: -18 },
}));
