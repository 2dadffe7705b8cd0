import { useRoute } from '@react-navigation/native';
import type { RootParamList, RouteName } from '#/navigation';

/** What the page was opened with. */
export const useParams = <Name extends RouteName>() => useRoute().params as RootParamList[Name];
