/** The styles of a quote poster, in the order of the menu. */
export const posterStyles = ['default', 'paper', 'window', 'forest'] as const;

export type PosterStyle = (typeof posterStyles)[number];
