/*
 * Builds the link that lets somebody open a project invitation.
 */
import { getPublicSiteOrigin } from '#hosts/facts.ts';
import { appRoutes } from '#routing/paths.ts';

export const invitationLink = (token: string): string =>
  getPublicSiteOrigin() + appRoutes.projectInvitation(token);
