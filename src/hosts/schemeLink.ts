const scheme = /^vorlane:(?=\/\/)/i;

/**
 * A link of the application's own scheme as a web address, for the reader of addresses: older browsers find no host in
 * a scheme that they do not know. Nothing for any other link.
 */
export const schemeLinkAddress = (link: string): string | undefined =>
  scheme.test(link) ? link.replace(scheme, 'https:') : undefined;
