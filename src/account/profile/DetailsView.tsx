import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { Card, IconField } from '#/ui/kit';
import { ActionButton } from '#/ui/parts/ActionButton';
import { Field } from '#/ui/parts/Field';
import { RetryBox } from '#/ui/parts/RetryBox';
import { enteredNumber } from '#/ui/phoneNumbers';
import { RowCard } from '#/ui/settings';
import { spacing, themedStyles, typography } from '#/ui/theme';
import { Section } from '../parts/Section';
import { SettingsPage } from '../parts/SettingsPage';
import { SwitchRow } from '../parts/SwitchRow';
import { longDate, verificationText } from './rules';
import { useDetails } from './useDetails';
import type { Profile } from './useProfile';

export function DetailsView({ profile, onBack }: { profile: Profile; onBack: () => void }) {
  const t = useT();
  const styles = useStyles();
  const details = useDetails(profile);
  const { shown } = details;
  return (
    <SettingsPage title={t('account.account_details')} onBack={onBack} message={details.message}>
      <Text style={styles.lead}>{t('account.manage_your_kestrava_account')}</Text>
      <RetryBox message={profile.error} busy={profile.isLoading} onRetry={profile.reload} />
      <Section title={t('account.profile')}>
        <Card style={styles.card}>
          <Field label={t('account.display_name')}>
            <IconField
              icon="person-outline"
              aria-label={t('account.display_name')}
              placeholder={t('account.your_name')}
              autoCapitalize="words"
              autoComplete="off"
              value={shown.workingName}
              onChangeText={(workingName) => details.type({ workingName })}
            />
          </Field>
          <Field label={t('account.phone_number')}>
            <IconField
              icon="call-outline"
              aria-label={t('account.phone_number')}
              placeholder={t('account.add_a_number')}
              keyboardType="phone-pad"
              autoComplete="tel"
              value={shown.phone}
              onChangeText={(text) => details.type({ phone: enteredNumber(text) })}
            />
          </Field>
          {details.hasChanges && (
            <ActionButton
              label={t('account.save_changes')}
              busy={details.isSaving}
              onPress={details.save}
              style={styles.action}
            />
          )}
        </Card>
      </Section>
      <Section title={t('account.signin')}>
        <Card style={styles.card}>
          <Field label={t('account.email')}>
            <IconField
              icon="mail-outline"
              aria-label={t('account.email')}
              placeholder={profile.account.email || 'name@example.com'}
              keyboardType="email-address"
              autoCapitalize="none"
              autoCorrect={false}
              autoComplete="off"
              value={details.email}
              onChangeText={details.typeEmail}
            />
          </Field>
          <Text role={details.isLinkSent ? 'status' : undefined} style={details.isLinkSent ? styles.sent : styles.note}>
            {t(details.isLinkSent ? 'account.check_your_new_inbox_weve' : 'account.enter_a_new_address_and')}
          </Text>
          {details.email.trim() !== '' && (
            <ActionButton
              outlined
              label={t('account.send_confirmation_link')}
              busy={details.isSendingLink}
              onPress={details.sendLink}
              style={styles.action}
            />
          )}
        </Card>
      </Section>
      <Section title={t('account.email_preferences')}>
        <RowCard>
          <SwitchRow
            label={t('account.news_and_offers')}
            line={t('account.occasional_email_about_kestrava_turn')}
            value={details.consent}
            disabled={!profile.profile || details.isChoosing}
            onChange={details.chooseConsent}
          />
        </RowCard>
      </Section>
      <FixedFacts profile={profile} />
    </SettingsPage>
  );
}

/** Facts that cannot be changed here. */
function FixedFacts({ profile: { profile, account } }: { profile: Profile }) {
  const t = useT();
  const styles = useStyles();
  const { verificationStatus } = account;
  const dateOfBirth = longDate(profile?.dateOfBirth);
  return (
    <Section title={t('account.account')}>
      <Card style={styles.card}>
        <Fact label={t('account.verification')} isGood={verificationStatus === 'approved'}>
          {t(verificationText(verificationStatus))}
        </Fact>
        <Fact label={t('account.date_of_birth')}>{dateOfBirth ?? t('account.not_on_file')}</Fact>
        <Fact label={t('account.member_since')}>{longDate(profile?.createdAt) ?? 'Not on file'}</Fact>
      </Card>
      <Text style={styles.note}>
        {t(dateOfBirth ? 'account.verification_date_of_birth_and' : 'account.verification_and_join_date_cant')}
      </Text>
    </Section>
  );
}

function Fact({ label, isGood = false, children }: { label: string; isGood?: boolean; children: string }) {
  const styles = useStyles();
  return (
    <View style={styles.fact}>
      <Text style={styles.factLabel}>{label}</Text>
      <Text style={[styles.factValue, isGood && styles.good]}>{children}</Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  lead: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  card: { gap: spacing.md },
  action: { alignSelf: 'flex-end' },
  note: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  sent: { ...typography.small, lineHeight: 19, color: theme.success },
  fact: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', gap: 4, columnGap: 12 },
  factLabel: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  factValue: { ...typography.body, lineHeight: 22, fontWeight: '500', color: theme.textPrimary },
  good: { color: theme.success },
}));
