/** The floating tab bar's measures in points; `inset` is the bottom safe-area inset. */
export const FLOATING_BAR_HEIGHT = 62;
/** Kept between content and the bar's top edge. */
export const FOOTER_GAP = 16;

export const barBottomOffset = (inset: number) => Math.max(24, inset + 14);
export const footerBarTop = (inset: number) => barBottomOffset(inset) + FLOATING_BAR_HEIGHT;
export const floatingBarClearance = (inset: number) => footerBarTop(inset) + FOOTER_GAP;
