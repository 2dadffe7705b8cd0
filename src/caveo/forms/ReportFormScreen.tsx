import { type RouteProp, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { useT } from '#/i18n';
import { type RootParamList, useSecureScreen, useStack } from '#/navigation';
import { ActionButton } from '#/ui/parts/ActionButton';
import { type ClientReport, createReport } from '../client';
import { RED_FLAG_CATEGORIES } from '../vocabulary';
import { CategoryChips } from './CategoryChips';
import { FlagFormPage, SubmittedPage } from './FlagFormPage';
import { AboutField, AccountField, AnonymityNote, FlagField, LineField, SideBySide } from './fields';
import { LatestFlags } from './LatestFlags';
import { PhotoField } from './PhotoField';
import { MAX_PHOTOS, type PhotoSource, pickPhotos } from './photos';
import { QuickFacts } from './QuickFacts';
import { factsForCategories, MAX_CATEGORIES } from './quickFacts';
import { EMPTY_RED_FLAG, type RedFlagFields, redFlagInput, redFlagProblem, toggle } from './rules';
import { useFlagForm } from './useFlagForm';

const FORM = {
  flagType: 'red',
  empty: EMPTY_RED_FLAG,
  problemOf: redFlagProblem,
  send: (token: string, fields: RedFlagFields, known?: readonly ClientReport[]) =>
    createReport(token, redFlagInput(fields), known),
  signedOut: 'reportForm.you_must_be_logged_in',
  submitted: 'reportForm.report_submitted',
} as const;

/** Warns the other members of a client. */
export function ReportFormScreen() {
  const { params } = useRoute<RouteProp<RootParamList, 'ReportForm'>>();
  const { goBack } = useStack();
  const t = useT();
  const form = useFlagForm<RedFlagFields>(FORM, params);
  const { fields, change } = form;
  /** Five photos take a phone some seconds. The report waits for them. */
  const [isPicking, setPicking] = useState(false);
  useSecureScreen(true);

  const page = {
    tab: 'ReportForm',
    name: t('caveoNav.red_flag'),
    onBack: params?.fromEscorts ? goBack : undefined,
  } as const;
  if (form.isSubmitted) {
    return (
      <SubmittedPage
        {...page}
        title={t('reportForm.report_submitted')}
        text={t('reportForm.thank_you_your_report_has')}
        button={t('reportForm.done')}
        tone="accent"
        onDone={form.startAgain}
      />
    );
  }

  function pressCategory(slug: string) {
    const categories = toggle(fields.categories, slug);
    if (categories.length > MAX_CATEGORIES) return;
    const offered = factsForCategories(categories);
    change({ categories, facts: fields.facts.filter((fact) => offered.includes(fact)) });
  }

  async function addPhotos(source: PhotoSource) {
    setPicking(true);
    const picked = await pickPhotos(source, MAX_PHOTOS - fields.photos.length);
    change(({ photos }) => ({ photos: [...photos, ...picked].slice(0, MAX_PHOTOS) }));
    setPicking(false);
  }

  return (
    <FlagFormPage
      {...page}
      title={t('reportForm.report_a_number_username_or')}
      subtitle={t('reportForm.takes_60_seconds_could_save')}
      {...form.sending}
    >
      <AnonymityNote text="reportForm.all_reports_are_fully_anonymous" tone="accent" />
      <AboutField
        label={t('reportForm.what_are_you_reporting')}
        type={fields.type}
        value={fields.value}
        onChooseType={form.chooseType}
        onChange={(value) => change({ value })}
        tone="accent"
      />
      <FlagField name="categories" label={t('reportForm.category_pick_2')} required>
        <CategoryChips options={RED_FLAG_CATEGORIES} chosen={fields.categories} onPress={pressCategory} tone="accent" />
      </FlagField>
      {fields.categories.length > 0 && (
        <QuickFacts
          categories={fields.categories}
          ticked={fields.facts}
          onPress={(fact) => change({ facts: toggle(fields.facts, fact) })}
        />
      )}
      <SideBySide>
        <LineField
          name="location"
          label={t('reportForm.location')}
          icon="location-outline"
          placeholder={t('reportForm.city_area')}
          value={fields.location}
          onChange={(location) => change({ location })}
        />
        <LineField
          name="date"
          label={t('reportForm.date')}
          icon="calendar-outline"
          placeholder={t('reportForm.ddmmyyyy')}
          value={fields.date}
          onChange={(date) => change({ date })}
          separator="/"
        />
      </SideBySide>
      <LineField
        name="time"
        label={t('reportForm.time_of_incident')}
        icon="time-outline"
        placeholder={t('reportForm.hhmm')}
        value={fields.time}
        onChange={(time) => change({ time })}
        separator=":"
      />
      <AccountField
        label={t('reportForm.what_happened')}
        placeholder={t('reportForm.describe_what_happened_the_more')}
        value={fields.details}
        onChange={(details) => change({ details })}
        hint={t('reportForm.minimum_20_words')}
      />
      <PhotoField
        photos={fields.photos}
        isPicking={isPicking}
        onPick={addPhotos}
        onRemove={(uri) => change({ photos: fields.photos.filter((photo) => photo.uri !== uri) })}
      />
      <ActionButton label={t('reportForm.submit_report')} busy={form.isBusy || isPicking} onPress={form.submit} />
      <LatestFlags
        reports={form.latest}
        flagType="red"
        tone="accent"
        title="reportForm.your_red_flags"
        empty="reportForm.you_havent_filed_any_reports"
        viewAll="reportForm.view_all"
      />
    </FlagFormPage>
  );
}
