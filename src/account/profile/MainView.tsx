import Ionicons from '@expo/vector-icons/Ionicons';
import { type ReactNode, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { inBackground } from '#/base/inBackground';
import { APP_VERSION } from '#/base/version';
import { useUpdate } from '#/gates';
import { type TextKey, useT } from '#/i18n';
import { type PlainRoute, useStack } from '#/navigation';
import { accentTint, FOOTER_GAP, type IconName, ScreenHeader } from '#/ui/frame';
import { ErrorBanner } from '#/ui/kit';
import { ActionButton } from '#/ui/parts/ActionButton';
import { RetryBox } from '#/ui/parts/RetryBox';
import { ROW_TEXT_LEFT, RowCard, SettingsRow } from '#/ui/settings';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { Section } from '../parts/Section';
import { Identity } from './Identity';
import { roleBadges, showsCaveoCopy } from './rules';
import { useDeletion } from './useDeletion';
import type { Photo } from './usePhoto';
import type { Profile } from './useProfile';

interface PageLink {
  title: TextKey;
  label: TextKey;
  icon: IconName;
  route: PlainRoute;
}

const PAGES: readonly PageLink[] = [
  {
    title: 'account.preferences',
    label: 'account.appearance_and_more',
    icon: 'options-outline',
    route: 'Preferences',
  },
  { title: 'account.pricing', label: 'account.what_each_app_costs', icon: 'pricetag-outline', route: 'Pricing' },
  { title: 'account.security', label: 'account.security_row', icon: 'shield-checkmark-outline', route: 'Security' },
  {
    title: 'account.legal_support',
    label: 'account.legal_support_row',
    icon: 'document-text-outline',
    route: 'LegalSupport',
  },
  {
    title: 'account.coming_soon',
    label: 'account.coming_soon_row',
    icon: 'sparkles-outline',
    route: 'AccountComingSoon',
  },
  {
    title: 'account.about_kestrava',
    label: 'account.about_row',
    icon: 'information-circle-outline',
    route: 'AboutKestrava',
  },
];

interface Props {
  profile: Profile;
  photo: Photo;
  openDetails: () => void;
  openUsername: () => void;
}

export function MainView({ profile, photo, openDetails, openUsername }: Props) {
  const { account, roles, error, isLoading, reload } = profile;
  const t = useT();
  const styles = useStyles();
  const { navigate } = useStack();
  const { updateAvailable, release, installUpdate } = useUpdate();
  return (
    <>
      <ScreenHeader title={t('homeBar.account')} />
      <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.page}>
        <ErrorBanner message={photo.message} />
        <RetryBox message={error} busy={isLoading} onRetry={reload} />
        <Identity name={account.workingName} badges={roleBadges(roles, account.verificationStatus)} photo={photo} />
        <GuideCard onPress={() => navigate('UserGuide')} />
        {updateAvailable && (
          <RowCard>
            <SettingsRow
              icon="arrow-up-circle-outline"
              label={t('account.update_available')}
              value={t('account.update_ready', { version: release?.versionName ?? '' })}
              onPress={installUpdate}
            />
          </RowCard>
        )}
        <RowCard>
          <TitledRow title={t('account.account_2')}>
            <SettingsRow icon="person-outline" label={t('account.account_details_2')} onPress={openDetails} />
          </TitledRow>
          <TitledRow title={t('account.identity')}>
            <UsernameRow
              username={account.username}
              isKnown={profile.profile !== null}
              onPress={account.usernameChangeAvailable ? openUsername : undefined}
            />
          </TitledRow>
          {PAGES.map(({ title, label, icon, route }) => (
            <TitledRow key={route} title={t(title)}>
              <SettingsRow icon={icon} label={t(label)} onPress={() => navigate(route)} />
            </TitledRow>
          ))}
        </RowCard>
        <Text style={styles.version}>{t('account.version', { version: APP_VERSION })}</Text>
        <LogOut />
        <DangerZone filesReports={showsCaveoCopy(roles)} />
      </ScrollView>
    </>
  );
}

/** A row under its small title, whose first letter stands over the row's own. */
function TitledRow({ title, children }: { title: string; children: ReactNode }) {
  const styles = useStyles();
  return (
    <View style={styles.titled}>
      <Text role="heading" aria-level={2} style={styles.rowTitle}>
        {title}
      </Text>
      {children}
    </View>
  );
}

function GuideCard({ onPress }: { onPress: () => void }) {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <Pressable role="button" onPress={onPress} style={({ pressed }) => [styles.guide, pressed && styles.pressed]}>
      <Ionicons name="book-outline" size={24} color={theme.accent} aria-hidden />
      <View style={styles.guideWords}>
        <Text style={styles.guideTitle}>{t('account.user_guide')}</Text>
        <Text style={styles.guideLine}>{t('account.user_guide_sub')}</Text>
      </View>
      <Ionicons name="chevron-forward" size={18} color={theme.accent} aria-hidden />
    </Pressable>
  );
}

/** Opens the editor while the free change is available; later the username is only shown. */
interface UsernameProps {
  username: string;
  /** Whether it can still be changed. */
  isKnown: boolean;
  onPress?: () => void;
}

function UsernameRow({ username, isKnown, onPress }: UsernameProps) {
  const t = useT();
  const row = { icon: 'at-outline', value: username || '...' } as const;
  if (onPress) return <SettingsRow {...row} label={t('account.username')} onPress={onPress} />;
  return (
    <SettingsRow
      {...row}
      label={t('account.username_2')}
      note={isKnown ? t('account.can_only_be_changed_by') : undefined}
      trailing="none"
      disabled
    />
  );
}

function LogOut() {
  const t = useT();
  const { token, logout } = useAuth();
  const [isLeaving, setLeaving] = useState(false);
  const leave = () => {
    setLeaving(true);
    inBackground(logout(token));
  };
  return <ActionButton plain icon="log-out-outline" label={t('account.log_out')} busy={isLeaving} onPress={leave} />;
}

function DangerZone({ filesReports }: { filesReports: boolean }) {
  const t = useT();
  const styles = useStyles();
  const { isDeleting, ask } = useDeletion();
  return (
    <Section title={t('account.danger_zone')} isDanger>
      <View style={styles.danger}>
        <Text style={styles.warning}>
          {t(
            filesReports
              ? 'account.deleting_your_account_is_permanent'
              : 'account.deleting_your_account_is_permanent_2',
          )}
        </Text>
        <ActionButton tone="danger" outlined label={t('account.delete_my_account')} busy={isDeleting} onPress={ask} />
      </View>
    </Section>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { gap: spacing.md, paddingHorizontal: spacing.lg, paddingTop: spacing.md, paddingBottom: FOOTER_GAP },
  pressed: { opacity: 0.7 },
  guide: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    padding: 16,
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: theme.accent,
    backgroundColor: accentTint(theme.accent, '1a'),
  },
  guideWords: { flex: 1, gap: 2 },
  guideTitle: { ...typography.bodyBold, lineHeight: 22, color: theme.textPrimary },
  guideLine: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  titled: { paddingTop: 12 },
  rowTitle: {
    ...typography.tiny,
    marginBottom: -4,
    paddingLeft: ROW_TEXT_LEFT,
    fontWeight: '600',
    letterSpacing: 1,
    textTransform: 'uppercase',
    color: theme.textSecondary,
  },
  version: { ...typography.caption, textAlign: 'center', color: theme.textSecondary },
  danger: {
    gap: 14,
    padding: 16,
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: theme.dangerBorder,
    backgroundColor: theme.dangerBg,
  },
  warning: { ...typography.body, lineHeight: 22, color: theme.textPrimary },
}));
