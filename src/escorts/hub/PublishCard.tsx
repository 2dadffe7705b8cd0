import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { useT } from '#/i18n';
import { type PlainRoute, useStack } from '#/navigation';
import { useChange } from '#/ui/loading';
import { TextLink } from '#/ui/parts/TextLink';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { showToast } from '#/ui/toast';
import { isDraft, submitProfile } from '../client';
import { Panel, PrimaryButton } from '../kit';
import { askToDiscard } from './askToDiscard';
import { canDiscard, NO_LISTING, type Overview, PUBLISH_CHECKLIST } from './overview';

interface Props {
  overview: Overview;
  /** Shows what a change has made of it. */
  put: (overview: Overview) => void;
}

/** What the listing still lacks, the button that sends it to review, and the link that discards it. */
export function PublishCard({ overview, put }: Props) {
  const { status, listing, photoCount } = overview;
  const styles = useStyles();
  const { token } = useAuth();
  const t = useT();
  const { isBusy, make } = useChange();
  if (!listing) return null;
  const checks = PUBLISH_CHECKLIST.map((check) => ({ ...check, isMet: check.isMet(listing, photoCount) }));
  const missing = checks.filter(({ isMet }) => !isMet).length;

  async function submit() {
    const outcome = await make(submitProfile(token));
    if (!outcome) return;
    if (outcome.end !== 'done') return showToast(outcome.error.message);
    put({ ...overview, status: outcome.answer });
    showToast('Submitted for review.');
  }

  const { title, text } =
    status === 'live'
      ? listing.paused
        ? { title: t('escortsListing.listing_paused'), text: t('escortsListing.listing_paused_sub') }
        : { title: t('escorts.your_listing_is_live'), text: t('escorts.it_is_public_on_the') }
      : status === 'pending_approval'
        ? { title: t('escorts.in_review'), text: t('escorts.your_listing_is_with_the') }
        : missing > 0
          ? { title: t('escorts.publish'), text: t('escorts.items_left', { count: missing }) }
          : { title: t('escorts.ready_to_go_live'), text: t('escorts.your_listing_meets_everything_needed') };
  const isOpen = status !== 'live' && status !== 'pending_approval';

  return (
    <Panel style={styles.card}>
      <Text role="heading" style={styles.title}>
        {title}
      </Text>
      <Text style={styles.text}>{text}</Text>
      {isOpen && (
        <>
          <View>
            {checks.map(({ label, isMet, route }) => (
              <Check key={label} label={label} route={isMet ? undefined : route} />
            ))}
          </View>
          {missing > 0 ? (
            <View style={styles.notYet}>
              <Text style={styles.notYetLabel}>{t('escorts.publish_listing')}</Text>
            </View>
          ) : (
            <>
              <PrimaryButton
                label={t('escorts.publish_listing_2')}
                busy={isBusy}
                disabled={!isDraft(status)}
                onPress={() => void submit()}
              />
              <Text style={styles.foot}>{t('escorts.goes_to_review_then_live')}</Text>
            </>
          )}
        </>
      )}
      {canDiscard(status) && (
        <TextLink
          tone="danger"
          label={t('escorts.discard_listing')}
          onPress={() => askToDiscard(token, make, () => put(NO_LISTING))}
        />
      )}
    </Panel>
  );
}

/** One line of the checklist. `route` leads to what is still to do. */
function Check({ label, route }: { label: string; route?: PlainRoute }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { navigate } = useStack();
  if (!route) {
    return (
      <View accessible role="img" aria-label={`${label}: done`} style={styles.check}>
        <Ionicons name="checkmark-circle" size={20} color={theme.success} />
        <Text style={styles.checkLabel}>{label}</Text>
      </View>
    );
  }
  return (
    <Pressable
      role="button"
      aria-label={`${label}: to do`}
      onPress={() => navigate(route)}
      style={({ pressed }) => [styles.check, styles.toDo, pressed && styles.pressed]}
    >
      <Ionicons name="ellipse-outline" size={20} color={theme.textMuted} />
      <Text style={[styles.checkLabel, styles.muted]}>{label}</Text>
      <Ionicons name="chevron-forward" size={16} color={theme.textMuted} />
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  card: { gap: 10 },
  title: { ...typography.h3, lineHeight: 26, fontWeight: '700', color: theme.textPrimary },
  text: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  foot: { ...typography.small, lineHeight: 19, textAlign: 'center', color: theme.textSecondary },
  notYet: {
    minHeight: 52,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: spacing.md,
    paddingVertical: 10,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: theme.textMuted,
    borderRadius: radius.md,
  },
  notYetLabel: { ...typography.button, textAlign: 'center', color: theme.textMuted },
  check: { minHeight: 32, flexDirection: 'row', alignItems: 'center', gap: 10 },
  toDo: { minHeight: 48 },
  pressed: { opacity: 0.7 },
  checkLabel: { flex: 1, ...typography.body, lineHeight: 22, color: theme.textPrimary },
  muted: { color: theme.textSecondary },
}));
