import { plainPage } from '#/ui/plainPage';

export const LanguagePickerScreen = plainPage('LanguagePicker');
