import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import { radius, themedStyles, typography, useTheme } from '#/ui/theme';
import { isDraft } from '../client';
import { Panel } from '../kit';
import { SETUP_STEPS, setupDone } from '../listing/listing';
import type { Overview } from './overview';
import { ProgressBar } from './ProgressBar';
import { StatusPill } from './StatusPill';

/** The listing's name, place and state, and for a draft how much of it is set up. */
export function ListingCard({ overview: { status, listing, photoCount } }: { overview: Overview }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { navigate } = useStack();
  if (!listing) return null;
  const { ratingAvg, ratingCount } = listing;
  const done = Object.values(setupDone(listing, photoCount)).filter(Boolean).length;
  const facts = [
    listing.postcodeDistrict ?? t('escorts.area_not_set'),
    listing.paused && status !== 'live' && ` · ${t('escortsListing.listing_paused')}`,
    ratingCount > 0 && ` ${t('escorts.rating_summary', { avg: ratingAvg?.toFixed(1) ?? '', count: ratingCount })}`,
  ];
  return (
    <>
      <Panel>
        <View style={styles.head}>
          <Text role="heading" style={styles.name}>
            {listing.workingName || t('escorts.my_listing')}
          </Text>
          <StatusPill status={status} isPaused={listing.paused} />
        </View>
        <Text style={styles.facts}>{facts.filter(Boolean).join('')}</Text>
      </Panel>
      {isDraft(status) && (
        <Pressable
          role="button"
          onPress={() => navigate('EscortsSetup')}
          style={({ pressed }) => [
            styles.setup,
            done === SETUP_STEPS.length && styles.complete,
            pressed && styles.pressed,
          ]}
        >
          <View style={styles.row}>
            <View style={styles.words}>
              <Text style={styles.title}>{t('escortsListing.setup_title')}</Text>
              <Text style={styles.facts}>{t('escortsListing.steps_done', { done })}</Text>
            </View>
            <Ionicons name="chevron-forward" size={18} color={theme.textMuted} aria-hidden />
          </View>
          <ProgressBar done={done} />
        </Pressable>
      )}
    </>
  );
}

const useStyles = themedStyles((theme) => ({
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between', gap: 8 },
  name: {
    flexShrink: 1,
    maxWidth: '100%',
    ...typography.h3,
    lineHeight: 26,
    fontWeight: '700',
    color: theme.textPrimary,
  },
  facts: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  setup: {
    gap: 12,
    padding: 14,
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: theme.accent,
    backgroundColor: theme.surface,
  },
  complete: { borderColor: theme.border },
  pressed: { opacity: 0.7 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  words: { flex: 1 },
  title: { ...typography.bodyBold, lineHeight: 22, color: theme.textPrimary },
}));
