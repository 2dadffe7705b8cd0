import { createStore } from '#/base/store';

/** The height, in points, that a banner above the tab bar covers. Pages keep that much free at their end. */
export const bannerRoom = createStore(0);

/** True while a page is open on which nothing may distract. */
export const isBannerHidden = createStore(false);
