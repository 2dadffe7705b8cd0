import type { ImageSourcePropType } from 'react-native';
import arrangements from '#/assets/images/arrangements-icon-512.png';
import creator from '#/assets/images/creator-icon-512.png';
import escorts from '#/assets/images/escorts-icon-512.png';
import caveo from '#/assets/images/logo.png';
import ovelo from '#/assets/images/ovelo-icon-512.png';
import vendry from '#/assets/images/vendry-icon-1024.png';
import type { PlainRoute } from '#/navigation';
import type { LauncherKey } from './rules';

/** The picture of each sub-app and the page it opens with. */
export const LAUNCHER_TILES: Record<LauncherKey, { image: ImageSourcePropType; route: PlainRoute }> = {
  caveo: { image: caveo, route: 'Search' },
  escorts: { image: escorts, route: 'Escorts' },
  arrangements: { image: arrangements, route: 'Arrangements' },
  creator: { image: creator, route: 'Creator' },
  ovelo: { image: ovelo, route: 'Ovelo' },
  shop: { image: vendry, route: 'Shop' },
};
