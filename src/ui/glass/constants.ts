/** Makes the content behind the lens look 1.15 times as large. */
export const lensMagnification = 1 - 1 / 1.15;
export const lensRefraction = 0.38;

/**
 * How long a new glass surface shows no blur while its distortion map is calculated. After this time, the surface shows
 * a plain blur until the map is ready.
 */
export const pendingLensLimitMs = 160;

/** The spring animations of a lens that comes to rest, and of a pressed lens. */
export const settleSpring = { type: 'spring', stiffness: 380, damping: 24, mass: 0.8 } as const;
export const pressSpring = { type: 'spring', stiffness: 520, damping: 17, mass: 0.6 } as const;

export const pressedDispersion = 0.07;

/** The colour channels that the lens distorts by different amounts. Each matrix keeps only one channel. */
export const dispersionChannels = [
  { name: 'red', gain: -1, matrix: '1 0 0 0 0  0 0 0 0 0  0 0 0 0 0  0 0 0 1 0' },
  { name: 'green', gain: 0, matrix: '0 0 0 0 0  0 1 0 0 0  0 0 0 0 0  0 0 0 1 0' },
  { name: 'blue', gain: 1, matrix: '0 0 0 0 0  0 0 0 0 0  0 0 1 0 0  0 0 0 1 0' },
] as const;
