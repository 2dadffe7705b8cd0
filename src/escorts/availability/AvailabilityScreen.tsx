import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { useChange, useLoaded } from '#/ui/loading';
import { RetryBox } from '#/ui/parts/RetryBox';
import { getAvailability } from '../client';
import { ListingScreen, Small } from '../kit';
import { BadgeCard } from './BadgeCard';
import { weekOf } from './hours';
import { useBadge } from './useBadge';
import { WorkingHours } from './WorkingHours';

const loadWeek = async (token: string) => weekOf(await getAvailability(token));

/** The "Available now" badge and the weekly working hours. */
export function EscortsAvailabilityScreen() {
  const t = useT();
  const { goBack } = useStack();
  const badge = useBadge();
  const week = useLoaded(loadWeek);
  const saving = useChange();
  useSecureScreen(true);
  const error = badge.error ?? week.error;
  const isLoading = badge.isLoading || week.isLoading;
  const isUnknown = badge.value === undefined && week.value === undefined;

  function retry() {
    void badge.reload();
    void week.reload();
  }

  return (
    <ListingScreen
      title={t('escortsListing.live_title')}
      onBack={goBack}
      loading={(isUnknown && isLoading) || (badge.isFirstLoad && !badge.busy) || week.isFirstLoad}
      error={isUnknown ? error : null}
      onRetry={retry}
    >
      <RetryBox message={error} onRetry={retry} busy={isLoading} />
      {/* After a failed load the badge may be on or off, so the card is left out. */}
      {badge.value && !badge.hasFailed && (
        <BadgeCard
          state={badge.value}
          busy={badge.busy ?? (saving.isBusy ? 'hours' : null)}
          onSwitchOn={() => void badge.switchOn()}
          onSwitchOff={() => void badge.switchOff()}
          onRunOut={() => void badge.reload()}
        />
      )}
      <Small>{t('escortsListing.only_badge')}</Small>
      {week.value && (
        <WorkingHours stored={week.value} onSaved={week.put} saving={saving} disabled={badge.busy !== null} />
      )}
    </ListingScreen>
  );
}
