import { Text } from 'react-native';
import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { useChange } from '#/ui/loading';
import { themedStyles, typography } from '#/ui/theme';
import { showToast } from '#/ui/toast';
import { setPaused } from '../client';
import { GhostButton, ListingScreen, Panel, PrimaryButton, Small, WarnButton } from '../kit';
import { useListing } from '../useListing';

/** Hides the listing for a while, or shows it again. */
export function EscortsPauseScreen() {
  const styles = useStyles();
  const t = useT();
  const { goBack } = useStack();
  const { token, listing, put, loading, error, load } = useListing('pause');
  const { isBusy, make } = useChange();
  useSecureScreen(true);
  const isPaused = listing?.paused ?? false;

  async function change(wanted: boolean) {
    if (!listing) return;
    const outcome = await make(setPaused(token, wanted), String(wanted));
    if (!outcome) return;
    if (outcome.end !== 'done') return showToast(outcome.error.message);
    const { paused } = outcome.answer;
    put({ ...listing, paused });
    showToast(t(paused ? 'escortsListing.paused_toast' : 'escortsListing.resumed_toast'));
  }

  const state = isPaused ? 'listing_paused' : listing?.status === 'live' ? 'listing_live' : 'listing_not_public';
  return (
    <ListingScreen
      title={t('escortsListing.pause_title')}
      onBack={goBack}
      loading={loading}
      error={error}
      onRetry={load}
    >
      <Panel>
        <Text role="heading" style={styles.title}>
          {t(`escortsListing.${state}`)}
        </Text>
        <Text style={styles.text}>{t(`escortsListing.${state}_sub`)}</Text>
      </Panel>
      <Small>{t('escortsListing.pause_note')}</Small>
      {isPaused ? (
        <PrimaryButton label={t('escortsListing.resume')} busy={isBusy} onPress={() => void change(false)} />
      ) : (
        <WarnButton
          label={t('escortsListing.pause')}
          busy={isBusy}
          disabled={!listing}
          onPress={() => void change(true)}
        />
      )}
      <GhostButton label={t(isPaused ? 'escortsListing.keep_paused' : 'escortsListing.keep_live')} onPress={goBack} />
    </ListingScreen>
  );
}

const useStyles = themedStyles((theme) => ({
  title: { ...typography.h3, lineHeight: 26, fontWeight: '700', color: theme.textPrimary },
  text: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
}));
