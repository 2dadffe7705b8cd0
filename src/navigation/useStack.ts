import { CommonActions, type NavigationAction, StackActions, useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import type { RouteName } from './pages';
import type { RootParamList, RouteArguments } from './routeParams';

/** The main stack as a screen uses it: `navigate` goes back to a page that is open already. */
export function useStack() {
  const navigation = useNavigation<NativeStackNavigationProp<RootParamList>>();
  // The library's own types want each route by its literal name.
  const { navigate, push } = navigation as unknown as Record<
    'navigate' | 'push',
    (name: string, params?: object, options?: { pop: boolean }) => void
  >;
  /** Without a target the action would hit the page in front: by the time an answer comes, that may be an alarm. */
  const onThisPage = (action: NavigationAction) =>
    navigation.dispatch({ ...action, target: navigation.getState().key });
  return {
    navigate: <Name extends RouteName>(route: Name, ...[params]: RouteArguments<Name>) =>
      navigate(route, params, { pop: true }),
    push: <Name extends RouteName>(route: Name, ...[params]: RouteArguments<Name>) => push(route, params),
    replace: <Name extends RouteName>(route: Name, ...[params]: RouteArguments<Name>) =>
      onThisPage(StackActions.replace(route, params)),
    goBack: () => onThisPage(CommonActions.goBack()),
    canGoBack: () => navigation.canGoBack(),
    navigation,
  };
}
