export * from './guideLanguages';
export * from './LanguagePickerProvider';
export {
  type LanguageContextValue,
  LanguageProvider,
  type TextKey,
  type Translate,
  translate,
  useLanguage,
  useT,
} from './LanguageProvider';
export * from './languages';
export { readPhoneText } from './phoneTexts';
export { createTranslate, type TranslateParams } from './translate';
