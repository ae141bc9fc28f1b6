import { getPublicSiteOrigin, isNativeShell } from '#hosts/facts.ts';

/** Returns the public URL of a page. Native applications open it in the browser. */
export const publicPageUrl = (path: string): string => getPublicSiteOrigin() + path;

const newWindow = { target: '_blank', rel: 'noopener noreferrer' };

/** Returns link attributes that open a page in a new tab, except in native applications, which have no tabs. */
export const besideThisPage = () => (isNativeShell() ? undefined : newWindow);
