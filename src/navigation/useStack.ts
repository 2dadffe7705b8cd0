import { useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import type { RouteName } from './pages';
import type { RootParamList, RouteArguments } from './routeParams';

/** The main stack as a screen uses it: `navigate` goes back to a page that is open already. */
export function useStack() {
  const navigation = useNavigation<NativeStackNavigationProp<RootParamList>>();
  // The library's own types want each route by its literal name.
  const { navigate, push, replace } = navigation as unknown as Record<
    'navigate' | 'push' | 'replace',
    (name: string, params?: object, options?: { pop: boolean }) => void
  >;
  return {
    navigate: <Name extends RouteName>(route: Name, ...[params]: RouteArguments<Name>) =>
      navigate(route, params, { pop: true }),
    push: <Name extends RouteName>(route: Name, ...[params]: RouteArguments<Name>) => push(route, params),
    replace: <Name extends RouteName>(route: Name, ...[params]: RouteArguments<Name>) => replace(route, params),
    goBack: () => navigation.goBack(),
    canGoBack: () => navigation.canGoBack(),
    navigation,
  };
}
