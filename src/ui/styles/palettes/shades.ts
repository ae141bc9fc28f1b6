/** Mixes a colour with another one. `share` is the part of the other colour, from 0 to 1. */
export function mix(color: string, other: string, share: number): string {
  const target = other.split(' ').map(Number);
  return color
    .split(' ')
    .map((channel, index) =>
      Math.round(Number(channel) + (target[index]! - Number(channel)) * share),
    )
    .join(' ');
}

/** Darkens a colour, or lightens it if `distance` is negative. 1 gives black, and -1 gives white. */
export const shade = (color: string, distance: number): string =>
  mix(color, distance < 0 ? '255 255 255' : '0 0 0', Math.abs(distance));
