import { useWindowDimensions, type ViewProps } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { watchTouches } from '#/platform/touch';
import { footerBarTop } from '#/ui/frame';
import { callForHelp } from '../routing/launchActions';
import { usePanicHold } from './usePanicHold';

/**
 * For the forced update, which takes the tab bar away, but not what people in danger do without looking: a hold of the bar's
 * place leads to the countdown of an alarm, as the button of the check-in's notification does. The gate gives way to that.
 */
export function useHiddenBar(isOn: boolean): ViewProps {
  const { height } = useWindowDimensions();
  const barTop = height - footerBarTop(useSafeAreaInsets().bottom);
  const hold = usePanicHold();
  return watchTouches({
    onDown: (touch) => {
      if (isOn && touch.y >= barTop) hold.down(touch, callForHelp);
    },
    onMove: hold.move,
    onUp: hold.up,
  });
}
