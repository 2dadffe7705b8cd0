import type { ViewProps } from 'react-native';
import { useT } from '#/i18n';
import { routeRequests } from '#/navigation';

/** An action in a screen reader's menu, also for a switch or the voice: for what others do with a hold. */
export const readerAction = (label: string, run: () => unknown): ViewProps => ({
  accessibilityActions: [{ name: 'hold', label }],
  onAccessibilityAction: () => void run(),
});

/** Leads to the page that raises the alarm, from where a hold would raise it, or nothing would. */
export function useRaiseAction() {
  const t = useT();
  return readerAction(t('armed.raise_now'), () => routeRequests.ask({ route: 'AlarmPress', asked: true }));
}
