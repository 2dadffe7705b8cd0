import { type RouteProp, useRoute } from '@react-navigation/native';
import { useT } from '#/i18n';
import { type RootParamList, useSecureScreen } from '#/navigation';
import { ActionButton } from '#/ui/parts/ActionButton';
import { type ClientReport, createGreenFlag } from '../client';
import { GREEN_FLAG_CATEGORIES } from '../vocabulary';
import { CategoryChips } from './CategoryChips';
import { FlagFormPage, SubmittedPage } from './FlagFormPage';
import { AboutField, AccountField, AnonymityNote, FlagField, LineField, SideBySide } from './fields';
import { LatestFlags } from './LatestFlags';
import { EMPTY_GREEN_FLAG, type FlagFields, greenFlagInput, greenFlagProblem, toggle } from './rules';
import { useFlagForm } from './useFlagForm';

const MAX_CATEGORIES = 4;

const FORM = {
  flagType: 'green',
  empty: EMPTY_GREEN_FLAG,
  problemOf: greenFlagProblem,
  send: (token: string, fields: FlagFields, known?: readonly ClientReport[]) =>
    createGreenFlag(token, greenFlagInput(fields), known),
  signedOut: 'greenFlagForm.you_must_be_logged_in',
  submitted: 'greenFlagForm.green_flag_submitted',
} as const;

/** Vouches for a client who was easy to work with. */
export function GreenFlagFormScreen() {
  const { params } = useRoute<RouteProp<RootParamList, 'GreenFlagForm'>>();
  const t = useT();
  const form = useFlagForm<FlagFields>(FORM, params);
  const { fields, change } = form;
  useSecureScreen(true);

  const page = { tab: 'GreenFlagForm', name: t('caveoNav.green_flag') } as const;
  if (form.isSubmitted) {
    return (
      <SubmittedPage
        {...page}
        title={t('greenFlagForm.green_flag_submitted')}
        text={t('greenFlagForm.thank_you_for_sharing_a')}
        button={t('greenFlagForm.done')}
        tone="success"
        onDone={form.startAgain}
      />
    );
  }

  return (
    <FlagFormPage
      {...page}
      title={t('greenFlagForm.report_a_good_experience')}
      subtitle={t('greenFlagForm.vouch_for_a_client_who')}
      {...form.sending}
    >
      <AnonymityNote text="greenFlagForm.green_flags_are_fully_anonymous" tone="success" />
      <AboutField
        label={t('greenFlagForm.who_is_this_about')}
        type={fields.type}
        value={fields.value}
        onChooseType={form.chooseType}
        onChange={(value) => change({ value })}
        tone="success"
      />
      <FlagField
        name="categories"
        label={t('greenFlagForm.categories')}
        required
        hint={t('greenFlagForm.choose_count', { max: MAX_CATEGORIES, selected: fields.categories.length })}
      >
        <CategoryChips
          options={GREEN_FLAG_CATEGORIES}
          chosen={fields.categories}
          onPress={(slug) => change({ categories: toggle(fields.categories, slug) })}
          tone="success"
          isFull={fields.categories.length >= MAX_CATEGORIES}
        />
      </FlagField>
      <SideBySide>
        <LineField
          name="location"
          label={t('greenFlagForm.city_area')}
          required
          icon="location-outline"
          placeholder={t('greenFlagForm.city_area_2')}
          value={fields.location}
          onChange={(location) => change({ location })}
        />
        <LineField
          name="date"
          label={t('greenFlagForm.date')}
          required
          icon="calendar-outline"
          placeholder={t('greenFlagForm.ddmmyyyy')}
          value={fields.date}
          onChange={(date) => change({ date })}
          separator="/"
        />
      </SideBySide>
      <LineField
        name="time"
        label={t('greenFlagForm.time')}
        required
        icon="time-outline"
        placeholder={t('greenFlagForm.hhmm')}
        value={fields.time}
        onChange={(time) => change({ time })}
        separator=":"
      />
      <AccountField
        label={t('greenFlagForm.what_was_good_about_it')}
        placeholder={t('greenFlagForm.a_short_note_for_other')}
        value={fields.details}
        onChange={(details) => change({ details })}
      />
      <ActionButton
        label={t('greenFlagForm.submit_green_flag')}
        tone="success"
        busy={form.isBusy}
        onPress={form.submit}
      />
      <LatestFlags
        reports={form.latest}
        flagType="green"
        tone="success"
        title="greenFlagForm.your_green_flags"
        empty="greenFlagForm.you_havent_filed_any_green"
        viewAll="greenFlagForm.view_all"
      />
    </FlagFormPage>
  );
}
