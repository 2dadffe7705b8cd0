import { useT } from '#/i18n';
import { AppTextInput } from '#/ui/kit/AppTextInput';
import { TextArea } from '#/ui/parts/TextArea';
import { Label, Segments, Small } from '../kit';
import { useListing } from '../useListing';
import { EditorScreen } from './EditorScreen';
import { useCategories } from './useCategories';

/** Edits the working name, the category and the text about the provider. */
export function EscortsAboutYouScreen() {
  const t = useT();
  const categories = useCategories();
  const editor = useListing('about');
  const { fields, edit, choose, save } = editor;
  return (
    <EditorScreen
      title="escortsListing.about_title"
      editor={editor}
      canSave={fields.workingName.trim() !== ''}
      onSave={() => void save()}
    >
      <Label isFirst>{t('escortsListing.working_name')}</Label>
      <AppTextInput
        aria-label={t('escortsListing.working_name')}
        value={fields.workingName}
        onChangeText={(workingName) => edit({ workingName })}
        maxLength={60}
      />
      <Label>{t('escortsListing.category')}</Label>
      <Segments
        label={t('escortsListing.category')}
        options={categories}
        value={fields.category}
        onChange={(category) => choose({ category })}
      />
      <Label>{t('escortsListing.about_me')}</Label>
      <TextArea
        aria-label={t('escortsListing.about_me')}
        value={fields.bio}
        onChangeText={(bio) => edit({ bio })}
        maxLength={2000}
      />
      <Small>{t('escortsListing.shown_as_written')}</Small>
    </EditorScreen>
  );
}
