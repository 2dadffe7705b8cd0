import { createStore } from '#/store';

/** How much a banner above the tab bar takes from the pages under it: they end above it. */
export const bannerRoom = createStore(0);
