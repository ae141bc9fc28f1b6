import { getPublicSiteOrigin } from '#hosts/facts.ts';
import { appRoutes } from '#routing/paths.ts';

/** Returns the full address of the page on which the audience follows a session. */
export const conferenceAudienceLink = (
  slug: string,
  sessionId: number,
  base = getPublicSiteOrigin(),
): string => new URL(appRoutes.conferenceSession(slug, sessionId), new URL(base).origin).href;
