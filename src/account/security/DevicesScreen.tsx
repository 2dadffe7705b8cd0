/*
 * Lists the phones signed in to the account and signs out one of them or all the others. Either
 * way starts with a question, and only its confirming button sends the request. After an outcome,
 * good or bad, the list is loaded again, so the rows follow the back end and are never edited on
 * the phone. One change state serves both ways, so while a request runs, the sign-out controls are
 * disabled together.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import { ScrollView, Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { listDevices, revokeDevice, revokeOtherDevices, type SignedInDevice } from '#/api/devices';
import { withTexts } from '#/api/records';
import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import { accentTint, FOOTER_GAP, ScreenContainer, ScreenHeader } from '#/ui/frame';
import { useChange, useLoaded, useReturnToApp } from '#/ui/loading';
import { showSecureAlert } from '#/ui/modal';
import { ActionButton } from '#/ui/parts/ActionButton';
import { LoadFailure } from '#/ui/parts/LoadFailure';
import { PullToRefresh } from '#/ui/parts/PullToRefresh';
import { RetryBox } from '#/ui/parts/RetryBox';
import { TextLink } from '#/ui/parts/TextLink';
import { Waiting } from '#/ui/parts/Waiting';
import { RowCard } from '#/ui/settings';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { useClock } from '#/ui/useClock';
import { withId } from '../parts/answers';
import { lastActiveText } from './rules';

/**
 * Stands outside the component, so useLoaded gets the same function at every render. The id serves
 * as the key of a row and names the device to revoke; the label is shown and put into the
 * question.
 */
const loadDevices = async (token: string) =>
  withId<SignedInDevice>(await listDevices(token)).map((device) => withTexts(device, 'label'));

/** The phones signed in to the account, and the way to sign the others out. */
export function DevicesScreen() {
  const t = useT();
  const styles = useStyles();
  const { goBack } = useStack();
  const { token } = useAuth();
  const { value: devices, hasFailed, isFirstLoad, isLoading, reload } = useLoaded(loadDevices);
  useReturnToApp(reload);
  const { isBusy, make } = useChange();
  // The same words serve two places: a box with a retry button above a list that is already there,
  // or a failure panel when there is no list at all.
  const failure = hasFailed ? t('devices.could_not_load_your_devices') : null;

  async function signOutOne({ id }: SignedInDevice) {
    // Without a token, or when make gives no outcome, nothing is shown and nothing reloaded.
    const outcome = token && (await make(revokeDevice(token, id), id));
    if (!outcome) return;
    if (outcome.end !== 'done')
      showSecureAlert(t('devices.something_went_wrong'), t('devices.could_not_sign_that_device'));
    // Also runs after a failure, so that the list shows which phones are really still signed in.
    await reload();
  }

  async function signOutOthers() {
    const outcome = token && (await make(revokeOtherDevices(token, devices ?? []), 'others'));
    if (!outcome) return;
    // Comes before the messages, so the list behind them is already renewed.
    await reload();
    if (outcome.end !== 'done')
      return showSecureAlert(t('devices.something_went_wrong_2'), t('devices.could_not_sign_the_other'));
    // The count is the back end's, not the length of the list, which may be out of date. 1 gives
    // "Signed out 1 other device.", 3 gives "3 other devices", and 0 gives the message that there
    // was nothing to do.
    const { revoked } = outcome.answer;
    if (revoked > 0) showSecureAlert('Done', `Signed out ${revoked} other device${revoked === 1 ? '' : 's'}.`);
    else showSecureAlert('Nothing to do', 'No other devices were signed in.');
  }

  // The label is part of the question so that the user can tell which of several phones is meant.
  const askForOne = (device: SignedInDevice) =>
    showSecureAlert(t('devices.sign_out_this_device'), t('devices.label_will_be_signed_out', { label: device.label }), [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Sign out', style: 'destructive', onPress: () => signOutOne(device) },
    ]);

  const askForOthers = () =>
    showSecureAlert(t('devices.sign_out_everywhere_else'), t('devices.every_other_phone_will_be'), [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Sign out all others', style: 'destructive', onPress: signOutOthers },
    ]);

  // Only the first load replaces the whole page with a waiting sign; later loads leave the list in
  // place. The button for all others appears only if at least one listed device is not the current
  // one.
  return (
    <ScreenContainer edges={['top']} homeBar style={styles.frame}>
      <ScreenHeader title={t('devices.signedin_devices')} onBack={goBack} />
      {isFirstLoad ? (
        <Waiting />
      ) : (
        <ScrollView contentContainerStyle={styles.page} refreshControl={<PullToRefresh reload={reload} />}>
          <Text style={styles.text}>{t('devices.the_phones_signed_in_to')}</Text>
          {devices && <RetryBox message={failure} busy={isLoading} onRetry={reload} />}
          {/* Its words say how to try again. */}
          {!devices && failure && <LoadFailure message={failure} />}
          {!!devices?.length && (
            <RowCard>
              {devices.map((device) => (
                <DeviceRow key={device.id} device={device} isBusy={isBusy} onSignOut={() => askForOne(device)} />
              ))}
            </RowCard>
          )}
          {devices?.some(({ isCurrent }) => !isCurrent) && (
            <ActionButton
              label={t('devices.sign_out_everywhere_else')}
              icon="log-out-outline"
              tone="danger"
              outlined
              disabled={isBusy}
              onPress={askForOthers}
            />
          )}
          <Text style={styles.text}>{t('devices.signing_a_device_out_takes')}</Text>
        </ScrollView>
      )}
    </ScreenContainer>
  );
}

interface RowProps {
  device: SignedInDevice;
  /**
   * True while any sign-out is running, not just the one of this row.
   */
  isBusy: boolean;
  /**
   * Opens the question; the row itself sends nothing.
   */
  onSignOut: () => void;
}

/**
 * One phone of the list. The current one is tinted and tagged, and has no sign-out link, so this
 * screen offers no way to sign out the phone in hand.
 */
function DeviceRow({ device: { label, isCurrent, lastActive }, isBusy, onSignOut }: RowProps) {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  // The clock supplies the present moment for the text. A time that cannot be read gives null, and
  // the line is left out.
  const activity = lastActiveText(lastActive, useClock(lastActive));
  return (
    <View style={styles.row}>
      <View style={styles.phone}>
        <View style={[styles.tile, isCurrent && { backgroundColor: accentTint(theme.accent) }]}>
          <Ionicons name="phone-portrait-outline" size={18} color={isCurrent ? theme.accent : theme.textMuted} />
        </View>
        <View style={styles.words}>
          <Text style={styles.label} numberOfLines={2}>
            {label}
          </Text>
          {isCurrent && <Text style={styles.tag}>{t('devices.this_phone')}</Text>}
          {activity && <Text style={styles.activity}>{activity}</Text>}
        </View>
      </View>
      {!isCurrent && <TextLink label={t('devices.sign_out')} disabled={isBusy} onPress={onSignOut} />}
    </View>
  );
}

/**
 * The frame gives up its side padding and the page sets its own. In a row the phone part starts
 * from 160 and grows; when 160, the gap of 12 and the link do not fit side by side, the link wraps
 * and is kept at the right end.
 */
const useStyles = themedStyles((theme) => ({
  frame: { paddingHorizontal: 0 },
  page: { flexGrow: 1, gap: 12, paddingHorizontal: spacing.lg, paddingTop: spacing.md, paddingBottom: FOOTER_GAP },
  text: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  // Where there is no room beside the phone's name, the button stands under it.
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    columnGap: 12,
    paddingHorizontal: 12,
    paddingVertical: 10,
  },
  phone: { flexGrow: 1, flexShrink: 1, flexBasis: 160, flexDirection: 'row', alignItems: 'center', gap: 12 },
  tile: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: theme.background,
  },
  words: { flex: 1, gap: spacing.xs / 2 },
  label: { ...typography.bodyBold, lineHeight: 22, color: theme.textPrimary },
  tag: { ...typography.caption, lineHeight: 18, fontWeight: '600', color: theme.accent },
  activity: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
}));
