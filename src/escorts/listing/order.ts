interface Placed {
  position: number;
  created_at: string;
}

/** The order of photos and videos. Items with the same position stand by age. */
export const byPosition = (one: Placed, other: Placed): number =>
  one.position - other.position || one.created_at.localeCompare(other.created_at);

/** The list with one item moved. A place outside the list changes nothing. */
export function move<Item>(list: readonly Item[], from: number, to: number): Item[] {
  const moved = [...list];
  const isInside = (index: number) => index >= 0 && index < list.length;
  if (isInside(from) && isInside(to)) moved.splice(to, 0, ...moved.splice(from, 1));
  return moved;
}

/** The new positions to store after the items were put in this order. */
export const reorderCalls = (items: readonly { id: string; position?: number }[]) =>
  items.flatMap(({ id, position }, index) => (position === index ? [] : [{ id, position: index }]));
