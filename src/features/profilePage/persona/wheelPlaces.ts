/** How far an item stands from the current one, on the shorter way around the wheel. */
export function wheelPlace(item: number, current: number, count: number): number {
  const ahead = (((item - current) % count) + count) % count;
  return ahead > count / 2 ? ahead - count : ahead;
}

export const wheelStep = (current: number, by: number, count: number): number =>
  (((current + by) % count) + count) % count;

/** In pixels: so far a drag turns the wheel by one item. */
export const dragStep = 48;
