// These two register what a sign-out clears, and so run at the start.
import './numberCheck/checkSwitch';
import './search/history';

export { AboutScreen } from './about/AboutScreen';
export { FaqScreen } from './about/FaqScreen';
export { ProfileScreen } from './about/ProfileScreen';
export { ReportDetailScreen } from './activity/ReportDetailScreen';
export { ViewAllReportsScreen } from './activity/ViewAllReportsScreen';
export { ViewAllSearchesScreen } from './activity/ViewAllSearchesScreen';
export { GreenFlagFormScreen } from './forms/GreenFlagFormScreen';
export { ReportFormScreen } from './forms/ReportFormScreen';
export { ShareResultScreen } from './numberCheck/ShareResultScreen';
export { TextsCallsScreen } from './numberCheck/TextsCallsScreen';
export { SearchScreen } from './search/SearchScreen';
