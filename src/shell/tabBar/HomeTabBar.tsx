import { useEffect, useEffectEvent, useState } from 'react';
import { type GestureResponderEvent, Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAuth } from '#/api/AuthProvider';
import { type HomeTab, order, useMessagesTile } from '#/navigation';
import { touchedAt, watchTouches } from '#/platform/touch';
import type { Touch } from '#/platform/touch.types';
import { raisePanicAlarm, useRaiseAction } from '#/safety';
import { barBottomOffset, FLOATING_BAR_HEIGHT, footerBarTop } from '#/ui/frame';
import { offerBarTouches } from '#/ui/modal';
import { themedStyles } from '#/ui/theme';
import { HoldFill } from './HoldFill';
import { RaisingNote } from './RaisingNote';
import { TabFace } from './TabFace';
import type { TabBarNavigation } from './tabBarNavigation';
import { HOME_TABS } from './tabs';
import { useHoldProgress } from './useHoldProgress';
import { usePanicHold } from './usePanicHold';

/** Kept free between the bar and both edges of the window. */
const SIDE_GAP = 14;
/** By then the alarm's page has taken the bar away. */
const PAGE_OPENS_MS = 1000;

interface Props {
  active: HomeTab;
  navigation: TabBarNavigation;
}

/** The app's five tabs. A finger held anywhere on the bar for two seconds raises the alarm. */
export function HomeTabBar({ active, navigation }: Props) {
  const { token } = useAuth();
  const { open, unreadMessages, unreadShoutAnswers } = useMessagesTile();
  const styles = useStyles();
  const inset = useSafeAreaInsets().bottom;
  const { progress, fill } = useHoldProgress();
  const hold = usePanicHold(fill);
  const raiseAction = useRaiseAction();
  const [raises, setRaises] = useState(0);

  const raise = async () => {
    setRaises((count) => count + 1);
    await raisePanicAlarm(token);
    setTimeout(() => setRaises((count) => count - 1), PAGE_OPENS_MS);
  };
  const press = ({ tab, route }: (typeof HOME_TABS)[number], event: GestureResponderEvent) => {
    if (hold.takePress(touchedAt(event))) return;
    if (route && tab === active) return;
    order.uncoverStack();
    if (!route) return open();
    if (tab === 'apps') navigation.popToTop();
    else if (active === 'apps') navigation.navigate(route);
    else navigation.replace(route);
  };
  const touchDown = useEffectEvent((touch: Touch) => hold.down(touch, raise));
  useEffect(() => offerBarTouches({ onDown: (touch) => touchDown(touch), onMove: hold.move, onUp: hold.up }), [hold]);
  const unread: Partial<Record<HomeTab, number>> = { messages: unreadMessages, shout: unreadShoutAnswers };

  return (
    <>
      {raises > 0 && <RaisingNote barTop={footerBarTop(inset)} sideGap={SIDE_GAP} />}
      <View
        role="tablist"
        style={[styles.bar, { bottom: barBottomOffset(inset) }]}
        {...watchTouches({ onDown: (touch) => hold.down(touch, raise), onMove: hold.move, onUp: hold.up })}
      >
        {HOME_TABS.map((row) => (
          <Pressable
            key={row.tab}
            role="tab"
            aria-selected={row.tab === active}
            {...raiseAction}
            onPress={(event) => press(row, event)}
            style={({ pressed }) => [styles.tab, pressed && styles.pressed]}
          >
            <TabFace row={row} isActive={row.tab === active} unread={unread[row.tab]} />
          </Pressable>
        ))}
        <HoldFill progress={progress} sideGap={SIDE_GAP} active={active} />
      </View>
    </>
  );
}

const useStyles = themedStyles((theme) => ({
  bar: {
    position: 'absolute',
    left: SIDE_GAP,
    right: SIDE_GAP,
    height: FLOATING_BAR_HEIGHT,
    flexDirection: 'row',
    borderRadius: FLOATING_BAR_HEIGHT / 2,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.border,
    backgroundColor: theme.card,
    boxShadow: theme.isDark ? '0 8px 24px rgba(0,0,0,0.45)' : '0 6px 20px rgba(23,20,28,0.14)',
  },
  tab: { flex: 1 },
  pressed: { opacity: 0.6 },
}));
