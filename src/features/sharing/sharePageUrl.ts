import { getPublicSiteOrigin } from '#hosts/facts.ts';
import { appRoutes } from '#routing/paths.ts';

/** Returns the full address of the page that shows a shared moment. */
export const sharePageUrl = (token: string, base = getPublicSiteOrigin()): string =>
  new URL(appRoutes.share(encodeURIComponent(token)), new URL(base).origin).href;
