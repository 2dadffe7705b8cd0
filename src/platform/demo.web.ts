import { phone } from './phone.web';

export function offerNavigation(navigate: (route: string, params?: object) => void): void {
  phone.navigate = navigate;
}
