import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { useLoaded } from '#/ui/loading';
import { RetryBox } from '#/ui/parts/RetryBox';
import { getWorkingHours } from '../client';
import { ListingScreen, Small } from '../kit';
import { BadgeCard } from './BadgeCard';
import { weekOf } from './hours';
import { useBadge } from './useBadge';
import { WorkingHours } from './WorkingHours';

const loadWeek = async (token: string) => weekOf(await getWorkingHours(token));

/** The "Available now" badge and the weekly working hours. */
export function EscortsAvailabilityScreen() {
  const t = useT();
  const { goBack } = useStack();
  const badge = useBadge();
  const week = useLoaded(loadWeek);
  useSecureScreen(true);
  return (
    <ListingScreen
      title={t('escortsListing.live_title')}
      onBack={goBack}
      loading={(badge.isFirstLoad && !badge.busy) || week.isFirstLoad}
    >
      {/* After a failure nobody knows whether the badge is on: the card would claim that it does. */}
      <RetryBox message={badge.error} onRetry={badge.reload} busy={badge.isLoading} />
      {badge.value && !badge.hasFailed && (
        <BadgeCard
          state={badge.value}
          busy={badge.busy}
          onSwitchOn={() => void badge.switchOn()}
          onSwitchOff={() => void badge.switchOff()}
        />
      )}
      <Small>{t('escortsListing.only_badge')}</Small>
      <RetryBox message={week.error} onRetry={week.reload} busy={week.isLoading} />
      {week.value && <WorkingHours stored={week.value} onSaved={week.put} disabled={badge.busy !== null} />}
    </ListingScreen>
  );
}
