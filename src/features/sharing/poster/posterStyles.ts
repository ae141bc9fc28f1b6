/** The looks of a poster, in the order in which they are offered. */
export const posterStyles = ['default', 'paper', 'window', 'forest'] as const;

export type PosterStyle = (typeof posterStyles)[number];
