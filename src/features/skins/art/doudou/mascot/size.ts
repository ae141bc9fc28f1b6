const named = { sm: 72, md: 120, lg: 180 };

/** By name or in pixels. */
export type MascotSize = keyof typeof named | number;

/** In whole pixels, and never too small to recognise the cat. */
export const resolveMascotSize = (size: MascotSize): number =>
  typeof size === 'string' ? named[size] : Math.max(32, Math.round(size));
