import { Image, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { useLoaded } from '#/ui/loading';
import { RetryBox } from '#/ui/parts/RetryBox';
import { radius, themedStyles, typography } from '#/ui/theme';
import { getCounts, getDistricts, getMedia, type ListingMedia } from '../client';
import { GhostButton, ListingScreen, Small } from '../kit';
import { byPosition } from '../listing/order';
import { loadListing } from '../useListing';

/** The photo that visitors see first. */
const leadingPhoto = (media: readonly ListingMedia[]): string | undefined =>
  media.filter(({ kind, state }) => kind === 'photo' && state === 'approved').sort(byPosition)[0]?.url;

/** Null where the account has no listing. Photos or districts that fail to load are left out of the card. */
async function loadCounts(token: string) {
  const listing = await loadListing(token);
  if (!listing) return null;
  const [counts, media, districts] = await Promise.all([
    getCounts(token),
    getMedia(token).catch(() => []),
    getDistricts(token).catch(() => []),
  ]);
  const { id, workingName, postcodeDistrict } = listing;
  const city = districts.find(({ code }) => code === postcodeDistrict)?.city;
  return {
    ...counts,
    id,
    workingName,
    place: [city, postcodeDistrict].filter(Boolean).join(' · '),
    photo: leadingPhoto(media),
  };
}

/** How often the listing was looked at and saved, and its card as visitors see it. */
export function EscortsCountsScreen() {
  const t = useT();
  const styles = useStyles();
  const { goBack, navigate } = useStack();
  const { value, error, isFirstLoad, isLoading, reload } = useLoaded(loadCounts);
  useSecureScreen(true);
  const { id, workingName, place, photo, views, saves } = value ?? {};
  return (
    <ListingScreen
      title={t('escortsListing.counts_title')}
      onBack={goBack}
      loading={isFirstLoad || (value === undefined && isLoading)}
      error={value === undefined ? error : null}
      onRetry={reload}
    >
      <RetryBox message={error} onRetry={reload} busy={isLoading} />
      <View style={styles.counts}>
        <Count value={views} label={t('escortsListing.views')} />
        <Count value={saves} label={t('escortsListing.saves')} />
      </View>
      <Small>{t('escortsListing.counts_note')}</Small>
      <View style={styles.card}>
        {photo ? <Image source={{ uri: photo }} style={styles.photo} /> : <View style={styles.photo} />}
        <View style={styles.words}>
          <Text style={styles.name}>{workingName}</Text>
          <Text style={styles.place}>{place ? t('escortsListing.card_line', { place }) : 'Escorts'}</Text>
          <Text style={styles.checked}>{t('escortsListing.id_checked')}</Text>
        </View>
      </View>
      <Small>{t('escortsListing.card_note')}</Small>
      <GhostButton
        label={t('escortsListing.view_as_visitor')}
        disabled={!id}
        onPress={() => navigate('EscortsBrowse', { profileId: id })}
      />
    </ListingScreen>
  );
}

function Count({ value = 0, label }: { value?: number; label: string }) {
  const styles = useStyles();
  return (
    <View accessible style={styles.count}>
      <Text style={styles.figure}>{value.toLocaleString('en-GB')}</Text>
      <Text style={styles.place}>{label}</Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => {
  const box = {
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  };
  return {
    counts: { flexDirection: 'row', gap: 12 },
    count: { ...box, flex: 1, gap: 4, padding: 16 },
    figure: { ...typography.h1, lineHeight: 36, color: theme.textPrimary },
    card: { ...box, flexDirection: 'row', overflow: 'hidden', marginTop: 12 },
    photo: { width: 108, height: 144, backgroundColor: theme.ringTrack },
    words: { flex: 1, alignItems: 'flex-start', justifyContent: 'center', gap: 4, padding: 14 },
    name: { ...typography.h3, lineHeight: 26, fontWeight: '700', color: theme.textPrimary },
    place: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
    checked: {
      marginTop: 4,
      paddingHorizontal: 10,
      paddingVertical: 3,
      borderRadius: radius.md,
      ...typography.caption,
      lineHeight: 18,
      fontWeight: '600',
      color: theme.success,
      backgroundColor: theme.successBg,
    },
  };
});
