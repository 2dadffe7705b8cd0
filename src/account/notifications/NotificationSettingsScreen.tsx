/*
 * Draws the notification settings: a prompt while the phone withholds permission, a switch per
 * channel, the quiet hours and a fixed privacy row. A store from `createPreferences` is loaded
 * once there is a token. What appears is the last record with unanswered changes laid on top, so a
 * tapped switch moves before the back end replies. Taps go back through `change`, which queues its
 * call behind earlier ones.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { Pressable, Text } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import type { NotificationPreferences } from '#/api/notifications';
import { inBackground } from '#/base/inBackground';
import { useT } from '#/i18n';
import { NotLoaded } from '#/ui/parts/NotLoaded';
import { RowCard } from '#/ui/settings';
import { radius, themedStyles, typography, useTheme } from '#/ui/theme';
import { Section } from '../parts/Section';
import { SettingsPage } from '../parts/SettingsPage';
import { SwitchRow } from '../parts/SwitchRow';
import { createPreferences, shownPreferences } from './preferences';
import { QuietHours } from './QuietHours';
import { usePermission } from './usePermission';

/** The same in every language. */
const NOTIFICATION_CHANNELS = [
  {
    key: 'safety',
    label: 'Safety',
    line: 'Safety reports. Always on, and can break through Do Not Disturb.',
    isLocked: true,
  },
  { key: 'direct_contact', label: 'Direct contact', line: 'New messages sent to you.' },
  { key: 'money', label: 'Money', line: 'Enquiries, payments and content reviews.' },
  { key: 'account', label: 'Account', line: 'Sign-ins, verification and order updates.' },
  { key: 'offers', label: 'Offers and updates', line: 'News and offers from Kestrava.' },
] as const;

/**
 * Without a token neither `load` nor `change` does anything, so on a new visit `shown` stays null
 * until a token exists and a load has succeeded.
 */
function usePreferences() {
  const { token } = useAuth();
  // The initialiser keeps one store across renders. A new store per render would lose the record
  // and the queue that keeps calls in order.
  const [preferences] = useState(() => createPreferences());
  const state = useSyncExternalStore(preferences.subscribe, preferences.get);
  // Serves as effect and as retry handler. The braces keep it from returning a value, which React
  // would take for a cleanup function.
  const load = () => {
    if (token) inBackground(preferences.load(token));
  };
  useEffect(load, [preferences, token]);
  return {
    shown: shownPreferences(state),
    error: state.error,
    load,
    // Pass a fresh object per call, because the store removes an answered change by identity. With
    // `money: true` on record, `{ money: false }` shows as off at once and turns on again if
    // refused.
    change: (change: Partial<NotificationPreferences>) => {
      if (token) inBackground(preferences.change(token, change));
    },
  };
}

export function NotificationSettingsScreen() {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  const { isGranted, turnOn } = usePermission();
  const { shown, error, load, change } = usePreferences();

  // A loaded record survives a later failed load, so the page is not replaced by `NotLoaded`. The
  // mere presence of `isLocked` locks a channel's switch; its value is not read. A preference
  // missing from the record counts as off.
  return (
    <SettingsPage title={t('notificationSettings.notification_settings')}>
      {!shown && <NotLoaded error={error} onRetry={load} />}
      {shown && (
        <>
          {!isGranted && (
            <Pressable
              role="button"
              onPress={turnOn}
              style={({ pressed }) => [styles.permission, pressed && styles.pressed]}
            >
              <Ionicons name="notifications-off-outline" size={22} color={theme.warning} aria-hidden />
              <Text style={styles.permissionText}>{t('notificationSettings.notifications_are_off_for_this')}</Text>
            </Pressable>
          )}
          <Section title={t('notificationSettings.what_you_hear_about')}>
            <RowCard>
              {NOTIFICATION_CHANNELS.map(({ key, label, line, ...channel }) => (
                <SwitchRow
                  key={key}
                  label={label}
                  line={line}
                  value={shown[key] === true}
                  disabled={'isLocked' in channel}
                  onChange={(value) => change({ [key]: value })}
                />
              ))}
            </RowCard>
          </Section>
          <Section title={t('notificationSettings.quiet_hours')}>
            <QuietHours shown={shown} onChange={change} />
          </Section>
          <Section title={t('notificationSettings.privacy')}>
            <RowCard>
              <SwitchRow
                label={t('notificationSettings.hide_content_on_lockscreen')}
                line={t('notificationSettings.names_and_content_never_appear')}
                value
                disabled
              />
            </RowCard>
          </Section>
        </>
      )}
    </SettingsPage>
  );
}

const useStyles = themedStyles((theme) => ({
  permission: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 14,
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: theme.warningBorder,
    backgroundColor: theme.warningBg,
  },
  permissionText: { flex: 1, ...typography.body, lineHeight: 22, color: theme.textPrimary },
  pressed: { opacity: 0.7 },
}));
