export const NODE_RADIUS = 32;
export const HALO_RADIUS = 40;

export interface Point {
  x: number;
  y: number;
}

/** Where everything of the drawing stands in a window of this width. */
export function constellationFor(width: number) {
  const orbit = Math.min(0.4 * width, 168);
  const height = 2 * orbit + 150;
  const centre = { x: width / 2, y: height / 2 };
  const coverWidth = Math.min(0.31 * width, 120);
  // In a narrow window, labels move outwards: the cover would hide their beginnings.
  const labelMargin = Math.min(0.17 * width, 64);

  /** The first chapter straight above the centre, the next ones clockwise. */
  function chapter(index: number, count: number) {
    const angle = ((-90 + (index * 360) / count) * Math.PI) / 180;
    const at = (distance: number): Point => ({
      x: centre.x + distance * Math.cos(angle),
      y: centre.y + distance * Math.sin(angle),
    });
    const node = at(orbit);
    return {
      node,
      rayFrom: at(0.34 * orbit),
      rayTo: at(orbit - NODE_RADIUS),
      label: {
        x: Math.min(Math.max(node.x, labelMargin), width - labelMargin),
        y: index === 0 ? node.y - 40 : node.y + 48,
      },
      // Away from the node, which it would cross below the first label.
      percentY: index === 0 ? node.y - 53 : node.y + 61,
    };
  }

  return { width, height, orbit, centre, cover: { width: coverWidth, height: 1.35 * coverWidth }, chapter };
}
