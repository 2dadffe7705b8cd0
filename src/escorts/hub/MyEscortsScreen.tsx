import { Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { useChange, useLoaded, useReturnToApp } from '#/ui/loading';
import { RetryBox } from '#/ui/parts/RetryBox';
import { TextLink } from '#/ui/parts/TextLink';
import { Waiting } from '#/ui/parts/Waiting';
import { RowCard, SettingsRow } from '#/ui/settings';
import { themedStyles, typography } from '#/ui/theme';
import { isDraft } from '../client';
import { EscortsBottomNav } from '../EscortsBottomNav';
import { Label, Lead, ListingScreen, Panel } from '../kit';
import { type EscortsListing, usableRates } from '../listing/listing';
import { loadListing } from '../useListing';
import { askToDiscard } from './askToDiscard';
import { canDiscard } from './overview';
import { StatusPill } from './StatusPill';

/** The listing's state and help with it. */
export function MyEscortsScreen() {
  const t = useT();
  const { navigate } = useStack();
  const { value: listing, error, isLoading, reload, put } = useLoaded(loadListing);
  useSecureScreen(true);
  useReturnToApp(reload);
  return (
    <ListingScreen title={t('escortsNav.my_escorts')} bar={<EscortsBottomNav active="EscortsMy" />}>
      <Lead>{t('myEscorts.your_listing_status_and_help')}</Lead>
      {/* After a failed load the state is unknown: an old one, or "Not started", may be wrong. */}
      {!error &&
        (listing === undefined ? <LoadingCard /> : <StateCard listing={listing} onDiscarded={() => put(null)} />)}
      <RetryBox message={error} onRetry={reload} busy={isLoading} />
      <Label>{t('myEscorts.escorts')}</Label>
      <RowCard>
        <SettingsRow
          icon="shield-outline"
          label={t('myEscorts.report_a_client')}
          value="Send a safety report"
          onPress={() => navigate('ReportForm', { fromEscorts: true })}
        />
        <SettingsRow
          icon="information-circle-outline"
          label={t('myEscorts.about_escorts')}
          value="What this is, how it works"
          onPress={() => navigate('EscortsAbout')}
        />
        <SettingsRow
          icon="help-circle-outline"
          label={t('myEscorts.faqs')}
          value="Common questions"
          onPress={() => navigate('EscortsFaq')}
        />
      </RowCard>
    </ListingScreen>
  );
}

/** As high as the card of a live listing, which takes its place: the rows below stay where they are. */
function LoadingCard() {
  const styles = useStyles();
  const t = useT();
  return (
    <Panel>
      <Text role="heading" style={styles.title}>
        {t('myEscorts.your_listing')}
      </Text>
      <View style={styles.loading}>
        <Waiting size="small" />
      </View>
    </Panel>
  );
}

function StateCard({ listing, onDiscarded }: { listing: EscortsListing | null; onDiscarded: () => void }) {
  const styles = useStyles();
  const { token } = useAuth();
  const t = useT();
  const { navigate } = useStack();
  const { make } = useChange();
  const status = listing?.status ?? 'none';

  function note() {
    if (!listing) return t('myEscorts.not_started_yet');
    if (status === 'live') {
      return t(listing.paused ? 'escortsListing.listing_paused_sub' : 'myEscorts.public_on_the_directory');
    }
    if (status === 'pending_approval') return t('myEscorts.with_the_moderators');
    const gaps = [!listing.bio.trim(), usableRates(listing.rates).length === 0, !listing.postcodeDistrict];
    const missing = gaps.filter(Boolean).length;
    return t('myEscorts.missing_v1_left_before_it', { missing, v1: missing === 1 ? 'item' : 'items' });
  }

  return (
    <Panel>
      <Text role="heading" style={styles.title}>
        {t('myEscorts.your_listing')}
      </Text>
      <View style={styles.state}>
        <StatusPill status={status} isPaused={listing?.paused} draftLabel="Draft listing" />
        <Text style={styles.note}>{note()}</Text>
      </View>
      {(!listing || canDiscard(status)) && (
        <View style={styles.links}>
          {isDraft(status) && (
            <TextLink
              label={t('myEscorts.finish_amp_publish')}
              onPress={() => navigate('Escorts', { focusPublish: true })}
            />
          )}
          {!listing && <TextLink label={t('myEscorts.start_your_listing')} onPress={() => navigate('Escorts')} />}
          {canDiscard(status) && (
            <TextLink tone="danger" label="Discard listing" onPress={() => askToDiscard(token, make, onDiscarded)} />
          )}
        </View>
      )}
    </Panel>
  );
}

const useStyles = themedStyles((theme) => ({
  title: { ...typography.h3, lineHeight: 26, fontWeight: '700', color: theme.textPrimary },
  state: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 10 },
  loading: { height: 28, justifyContent: 'center' },
  links: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: 16, marginBottom: -8 },
  note: { flexShrink: 1, ...typography.body, lineHeight: 22, color: theme.textSecondary },
}));
