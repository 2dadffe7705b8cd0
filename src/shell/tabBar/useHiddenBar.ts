import { useWindowDimensions, type ViewProps } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { order } from '#/navigation';
import { watchTouches } from '#/platform/touch';
import { footerBarTop } from '#/ui/frame';
import { callForHelp } from '../routing/launchActions';
import { usePanicHold } from './usePanicHold';

/** The pages of a colleague's alarm and of a check-in, and the user's own alarm once it is over. */
function isPlaceEmpty(): boolean {
  const { inSight } = order.get();
  const page = order.page()?.name;
  return page !== undefined && (inSight === 'safety' || (page === 'AlarmTruth' && inSight === 'page'));
}

/**
 * Some pages take the tab bar away, but not what people in danger do without looking: a hold of the bar's place leads to the
 * countdown of an alarm, as the button of the check-in's notification does. The forced update gives way to that.
 */
export function useHiddenBar(isUpdateForced: boolean): ViewProps {
  const { height } = useWindowDimensions();
  const barTop = height - footerBarTop(useSafeAreaInsets().bottom);
  const hold = usePanicHold();
  return watchTouches({
    onDown: (touch) => {
      if ((isUpdateForced || isPlaceEmpty()) && touch.y >= barTop) hold.down(touch, callForHelp);
    },
    onMove: hold.move,
    onUp: hold.up,
  });
}
