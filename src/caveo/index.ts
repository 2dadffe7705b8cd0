import { plainPage } from '#/ui/plainPage';

export const SearchScreen = plainPage('Search');
export const TextsCallsScreen = plainPage('CaveoTextsCalls');
export const ShareResultScreen = plainPage('CaveoShareResult');
export const ReportFormScreen = plainPage('ReportForm');
export const GreenFlagFormScreen = plainPage('GreenFlagForm');
export const ProfileScreen = plainPage('Profile');
export const ReportDetailScreen = plainPage('ReportDetail');
export const ViewAllReportsScreen = plainPage('ViewAllReports');
export const ViewAllSearchesScreen = plainPage('ViewAllSearches');
export const AboutScreen = plainPage('About');
export const FaqScreen = plainPage('Faq');
