import { useT } from '#/i18n';
import { readerAction } from '#/safety';
import { callForHelp } from './routing/launchActions';
import { ForceUpdateScreen } from './ScreenRegistry';

/** Who cannot hold the place of the tab bar has the same in the menu of a screen reader. */
export function ForcedUpdate() {
  const t = useT();
  return <ForceUpdateScreen reader={readerAction(t('armed.raise_now'), callForHelp)} />;
}
