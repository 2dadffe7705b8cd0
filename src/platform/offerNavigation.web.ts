import { phone, phoneSide } from './phone.web';

export function offerNavigation(navigate: (route: string, params?: object) => void, goBack: () => boolean): void {
  phone.navigate = navigate;
  // Offered before any page is drawn, and so asked after all of them, as on a phone.
  phoneSide.onBack(goBack);
}

export function offerMessengerNavigation(navigate: (route: string, params?: object) => void): void {
  phone.navigateInMessenger = navigate;
}
