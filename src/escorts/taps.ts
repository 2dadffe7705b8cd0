import { createDoubleTap } from '#/ui/doubleTap';

/**
 * One for the listing's home and the pages that it opens: on some phones a button that acts at once, such as the one that
 * hides the listing, stands where the way to its page was.
 */
export const taps = createDoubleTap();
