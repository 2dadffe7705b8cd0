import { phoneSide } from './phone.web';

export async function shareText(message: string): Promise<void> {
  phoneSide.record('Share', 'share', [{ message }]);
}
