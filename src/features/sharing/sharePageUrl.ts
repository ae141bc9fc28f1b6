import { getPublicSiteOrigin } from '#hosts/facts.ts';
import { appRoutes } from '#routing/paths.ts';

/** The whole address at which others see what is shared. */
export const sharePageUrl = (token: string, base = getPublicSiteOrigin()): string =>
  new URL(appRoutes.share(encodeURIComponent(token)), new URL(base).origin).href;
