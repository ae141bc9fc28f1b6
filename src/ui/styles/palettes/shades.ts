/** The colour moved towards another by a share from 0 to 1. */
export function mix(color: string, other: string, share: number): string {
  const target = other.split(' ').map(Number);
  return color
    .split(' ')
    .map((channel, index) =>
      Math.round(Number(channel) + (target[index]! - Number(channel)) * share),
    )
    .join(' ');
}

/** The colour moved towards white by a distance below zero, towards black by one above. */
export const shade = (color: string, distance: number): string =>
  mix(color, distance < 0 ? '255 255 255' : '0 0 0', Math.abs(distance));
