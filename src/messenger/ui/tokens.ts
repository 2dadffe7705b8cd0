/** The messenger's own measures and colours: one dark palette with a rose accent, by day, too. Sizes are in points. */

const color = {
  ground: '#17141c',
  bar: '#141118',
  panel: '#1c1824',
  panelRaised: '#211d29',
  field: '#1d1926',
  hairline: '#221f2c',
  border: '#332d3f',
  borderStrong: '#3a3446',
  text: '#efeae2',
  text2: '#a89fb3',
  text3: '#a89fb3',
  text4: '#8b8397',
  eyebrow: '#a89fb3',
  rose: '#e4566e',
  roseDull: '#8a3a4a',
  green: '#4caf50',
  gold: '#c9a24b',
  onRose: '#ffffff',
  greenBg: '#141d19',
  greenBorder: '#2f5142',
  roseBg: '#1e1319',
  roseBorder: '#4a2a35',
  goldBg: '#221c14',
  goldBorder: '#5e4a2f',
  bubbleInText: '#e8e3dc',
  roseDullText: '#e8dfe2',
  readTick: '#53bdeb',
};

export const tokens = {
  color,
  accent: { accent: color.rose, accentInk: color.onRose, bubbleOut: color.rose, bubbleOutText: color.onRose },
  /** A list row: the avatar, the gap behind it, and where text and separator begin. */
  grid: { screenX: 18, avatar: 44, gutter: 14, contentX: 58, hairlineInset: 58, rowY: 13, cardX: 15, cardY: 14 },
  avatarSize: { list: 44, header: 36, shout: 34, card: 56 },
  avatarRadius: { list: 13, header: 13, shout: 10, card: 14 },
  serif: 'Georgia',
  type: {
    title: 27,
    display: 21,
    body: 14,
    name: 15,
    secondary: 12.5,
    handle: 11.5,
    meta: 10,
    eyebrow: 9.5,
    tick: 9,
  },
  letterSpacing: { eyebrow: 1.9, tick: 0.36 },
  /** `bubbleTight` is the corner where two bubbles of one group meet. */
  radius: { avatar: 13, bubble: 16, bubbleTight: 6, card: 14, sheet: 18, control: 9, pill: 25 },
  /** Bubbles of one direction that follow one another within the window stand closer together. */
  grouping: { windowMs: 15 * 60 * 1000, gapIn: 3, gapBetween: 13 },
} as const;

export const { grid, avatarSize, avatarRadius, serif, type, letterSpacing, radius, grouping } = tokens;
