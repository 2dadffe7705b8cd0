import { useState } from 'react';
import { Text } from 'react-native';
import { messageOf } from '#/api/http';
import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { themedStyles } from '#/ui/theme';
import { showToast } from '#/ui/toast';
import { setPaused } from '../client';
import { confirmed } from '../confirmed';
import { GhostButton, ListingScreen, Panel, PrimaryButton, Small, WarnButton } from '../kit';
import { useListing } from '../useListing';

/** Hides the listing for a while, or shows it again. */
export function EscortsPauseScreen() {
  const styles = useStyles();
  const t = useT();
  const { goBack } = useStack();
  const { token, listing, put, loading, error, load, lookUp } = useListing('pause');
  const [isBusy, setBusy] = useState(false);
  useSecureScreen(true);
  const isPaused = listing?.paused ?? false;

  async function change(wanted: boolean) {
    if (!listing) return;
    setBusy(true);
    const wasTaken = async () => (await lookUp())?.paused === wanted;
    await confirmed(setPaused(token, wanted), wasTaken).then(
      (answer) => {
        const paused = answer?.paused ?? wanted;
        if (answer) put({ ...listing, paused });
        showToast(t(paused ? 'escortsListing.paused_toast' : 'escortsListing.resumed_toast'));
      },
      (failure) => showToast(messageOf(failure)),
    );
    setBusy(false);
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
  title: { fontSize: 17, lineHeight: 24, fontWeight: '700', color: theme.textPrimary },
  text: { fontSize: 14, lineHeight: 21, color: theme.textMuted },
}));
