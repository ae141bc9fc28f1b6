const scheme = /^vorlane:(?=\/\/)/i;

/**
 * Returns a `vorlane://` link as an `https:` URL, or undefined for any other link. Older browsers don't find the host
 * in a URL with an unknown scheme.
 */
export const schemeLinkAddress = (link: string): string | undefined =>
  scheme.test(link) ? link.replace(scheme, 'https:') : undefined;
