import { Pressable, Text, View } from 'react-native';
import { type TextKey, useT } from '#/i18n';
import { type RouteName, useSecureScreen, useStack } from '#/navigation';
import { useLoaded } from '#/ui/loading';
import { RowCard } from '#/ui/settings';
import { themedStyles, typography } from '#/ui/theme';
import { Lead, ListingScreen, PrimaryButton, Small } from '../kit';
import { SETUP_STEPS, type SetupStep, setupDone } from '../listing/listing';
import { loadListing } from '../useListing';
import { countPhotos } from './overview';
import { ProgressBar } from './ProgressBar';

export const STEP_LABEL = {
  name: 'escortsListing.step_name',
  district: 'escortsListing.step_district',
  offer: 'escortsListing.step_offer',
  photos: 'escortsListing.step_photos',
  rates: 'escortsListing.step_rates',
  contact: 'escortsListing.step_contact',
} as const satisfies Record<SetupStep, TextKey>;

/** The editor of each step. */
export const STEP_ROUTE = {
  name: 'EscortsAboutYou',
  district: 'EscortsDistrict',
  offer: 'EscortsOffer',
  photos: 'EscortsMedia',
  rates: 'EscortsRates',
  contact: 'EscortsContact',
} as const satisfies Record<SetupStep, RouteName>;

/** Leads through the six steps that make a listing. */
export function EscortsSetupScreen() {
  const styles = useStyles();
  const t = useT();
  const { navigate, goBack } = useStack();
  const { value: listing, error, isFirstLoad, reload } = useLoaded(loadListing);
  // The other steps can be worked through without it, so its failure is not shown.
  const photos = useLoaded(countPhotos);
  useSecureScreen(true);
  const isDone = listing && setupDone(listing, photos.value ?? 0);
  const done = SETUP_STEPS.filter((step) => isDone?.[step]).length;
  const next = isDone && SETUP_STEPS.find((step) => !isDone[step]);

  return (
    <ListingScreen
      title={t('escortsListing.setup_title')}
      onBack={goBack}
      loading={isFirstLoad || (!!listing && photos.isFirstLoad)}
      error={error}
      onRetry={reload}
      footer={
        <>
          <ProgressBar done={done} />
          <Small>{t('escortsListing.steps_done', { done })}</Small>
          <PrimaryButton
            label={t('escortsListing.continue')}
            onPress={() => (next ? navigate(STEP_ROUTE[next]) : navigate('Escorts', { focusPublish: true }))}
          />
        </>
      }
    >
      <Lead>{t('escortsListing.setup_lead')}</Lead>
      <RowCard>
        {SETUP_STEPS.map((step, index) => {
          const isStepDone = isDone?.[step] ?? false;
          return (
            <Pressable
              key={step}
              role="button"
              onPress={() => navigate(STEP_ROUTE[step])}
              style={({ pressed }) => [styles.step, pressed && styles.pressed]}
            >
              <View style={[styles.number, isStepDone && styles.numberDone]}>
                <Text style={[styles.digit, isStepDone && styles.stateDone]}>{index + 1}</Text>
              </View>
              <Text style={styles.label}>{t(STEP_LABEL[step])}</Text>
              <Text style={[styles.state, isStepDone && styles.stateDone]}>
                {t(isStepDone ? 'escortsListing.done' : 'escortsListing.to_do')}
              </Text>
            </Pressable>
          );
        })}
      </RowCard>
    </ListingScreen>
  );
}

const useStyles = themedStyles((theme) => ({
  step: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 14,
    paddingVertical: 10,
  },
  pressed: { opacity: 0.7 },
  number: {
    width: 30,
    height: 30,
    borderRadius: 15,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.ringTrack,
  },
  numberDone: { backgroundColor: theme.successBg },
  digit: { ...typography.body, lineHeight: 22, fontWeight: '700', color: theme.textPrimary },
  label: { flex: 1, ...typography.body, lineHeight: 22, color: theme.textPrimary },
  state: { ...typography.small, lineHeight: 19, fontWeight: '600', color: theme.textSecondary },
  stateDone: { color: theme.success },
}));
