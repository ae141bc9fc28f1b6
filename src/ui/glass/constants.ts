/** What a lens takes off the distance from its middle, so that things look 1.15 times as large. */
export const lensMagnification = 1 - 1 / 1.15;
export const lensRefraction = 0.38;

/** How long a surface waits for its first map before it is shown without one. */
export const pendingLensLimit = 160;

/** Springs of a lens that comes to rest, and of one that is pressed. */
export const settleSpring = { type: 'spring', stiffness: 380, damping: 24, mass: 0.8 } as const;
export const pressSpring = { type: 'spring', stiffness: 520, damping: 17, mass: 0.6 } as const;

export const pressedDispersion = 0.07;

/** The colours that a lens bends by different amounts, each with the matrix that keeps only it. */
export const dispersionChannels = [
  { name: 'red', gain: -1, matrix: '1 0 0 0 0  0 0 0 0 0  0 0 0 0 0  0 0 0 1 0' },
  { name: 'green', gain: 0, matrix: '0 0 0 0 0  0 1 0 0 0  0 0 0 0 0  0 0 0 1 0' },
  { name: 'blue', gain: 1, matrix: '0 0 0 0 0  0 0 0 0 0  0 0 1 0 0  0 0 0 1 0' },
] as const;
