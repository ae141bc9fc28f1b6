import { getPublicSiteOrigin } from '#hosts/facts.ts';
import { appRoutes } from '#routing/paths.ts';

/** The whole address at which the audience of a session follows it. */
export const conferenceAudienceLink = (
  slug: string,
  sessionId: number,
  base = getPublicSiteOrigin(),
): string => new URL(appRoutes.conferenceSession(slug, sessionId), new URL(base).origin).href;
