/**
 * Sizes in points, the same by night and by day. A page keeps `lg` free on its left and right and begins `md` below its
 * header.
 */
export const spacing = { xs: 4, sm: 8, md: 16, lg: 24, xl: 32, xxl: 48 };

/** Fields have corners of `field`, cards and buttons of `md`, sheets of `lg`. */
export const radius = { sm: 6, field: 10, md: 12, lg: 20, pill: 999 };

/** Every size of letters, but for figures that are read from afar. */
export const typography = {
  h1: { fontSize: 28, fontWeight: '700' },
  h2: { fontSize: 22, fontWeight: '700' },
  h3: { fontSize: 18, fontWeight: '600' },
  body: { fontSize: 15, fontWeight: '400' },
  bodyBold: { fontSize: 15, fontWeight: '600' },
  small: { fontSize: 13, fontWeight: '400' },
  caption: { fontSize: 12, fontWeight: '400' },
  tiny: { fontSize: 11, fontWeight: '400' },
  button: { fontSize: 16, fontWeight: '600' },
} as const;
