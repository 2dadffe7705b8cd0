export { AboutScreen } from './about/AboutScreen';
export { FaqScreen } from './about/FaqScreen';
export { ProfileScreen } from './about/ProfileScreen';
export { ShareResultScreen } from './check/ShareResultScreen';
export { TextsCallsScreen } from './check/TextsCallsScreen';
export { GreenFlagFormScreen } from './forms/GreenFlagFormScreen';
export { ReportFormScreen } from './forms/ReportFormScreen';
/** For whoever meets phone numbers elsewhere: finding them in a text, and what the reports say of them. */
export {
  type DetectedNumber,
  detectNumbers,
  LOOKUP_APP_KEY,
  type LookupVerdict,
  lookupBatch,
  RED_FLAG_CATEGORIES,
} from './lookup';
export { ReportDetailScreen } from './own/ReportDetailScreen';
export { ViewAllReportsScreen } from './own/ViewAllReportsScreen';
export { ViewAllSearchesScreen } from './own/ViewAllSearchesScreen';
export { SearchScreen } from './search/SearchScreen';
