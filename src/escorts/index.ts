import { plainPage } from '#/ui/plainPage';

export { EscortsAboutScreen } from './AboutScreen';
export { EscortsAvailabilityScreen } from './availability/AvailabilityScreen';
export { EscortsBrowseScreen } from './directory/BrowseScreen';
export { EscortsCountsScreen } from './directory/CountsScreen';
export { EscortsAboutYouScreen } from './editors/AboutYouScreen';
export { EscortsApplicationScreen } from './editors/ApplicationScreen';
export { EscortsContactScreen } from './editors/ContactScreen';
export { EscortsDistrictScreen } from './editors/DistrictScreen';
export { EscortsOfferScreen } from './editors/OfferScreen';
export { EscortsRatesScreen } from './editors/RatesScreen';
export { EscortsEnquiriesScreen } from './enquiries/EnquiriesScreen';
export { EscortsThreadScreen } from './enquiries/ThreadScreen';

export const EscortsScreen = plainPage('Escorts');
export const EscortsSetupScreen = plainPage('EscortsSetup');
export const EscortsPauseScreen = plainPage('EscortsPause');
export const EscortsMediaScreen = plainPage('EscortsMedia');
export const MyEscortsScreen = plainPage('EscortsMy');
export const EscortsFaqScreen = plainPage('EscortsFaq');
