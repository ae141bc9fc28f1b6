import { getPublicSiteOrigin, isNativeShell } from '#hosts/facts.ts';

/** The address of a page for everybody, under which it also opens from an application: in the browser. */
export const publicPageUrl = (path: string): string => getPublicSiteOrigin() + path;

const newWindow = { target: '_blank', rel: 'noopener noreferrer' };

/**
 * Lets a link open a page for whoever is signed in beside the one that is open. In an application, whose pages have no
 * address outside, it opens in place.
 */
export const besideThisPage = () => (isNativeShell() ? undefined : newWindow);
