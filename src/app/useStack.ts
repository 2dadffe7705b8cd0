import { useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import type { RouteName } from './routeNames';
import type { RootParamList } from './routeParams';

/** The main stack as a screen uses it: `navigate` goes back to a page that is open already. */
export function useStack() {
  const navigation = useNavigation<NativeStackNavigationProp<RootParamList>>();
  const to = navigation.navigate as (name: string, params?: object, options?: { pop: boolean }) => void;
  return {
    navigate: (route: RouteName, params?: object) => to(route, params, { pop: true }),
    push: (route: RouteName, params?: object) =>
      (navigation.push as (name: string, params?: object) => void)(route, params),
    replace: (route: RouteName, params?: object) =>
      (navigation.replace as (name: string, params?: object) => void)(route, params),
    goBack: () => navigation.goBack(),
    canGoBack: () => navigation.canGoBack(),
    navigation,
  };
}
