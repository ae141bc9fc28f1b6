const named = { sm: 72, md: 120, lg: 180 };

/** A named size, or a size in pixels. */
export type MascotSize = keyof typeof named | number;

/** Returns the size in whole pixels. The result is at least 32, because a smaller cat could not be recognised. */
export const resolveMascotSize = (size: MascotSize): number =>
  typeof size === 'string' ? named[size] : Math.max(32, Math.round(size));
