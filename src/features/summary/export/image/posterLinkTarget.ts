import { getPublicSiteOrigin } from '#hosts/facts.ts';
import { appRoutes } from '#routing/paths.ts';

/** Where the code on a poster leads: of the product's own site, to the page where one gets the application. */
export const posterLinkTarget = (address: string): string =>
  new URL(address).origin === getPublicSiteOrigin()
    ? getPublicSiteOrigin() + appRoutes.download
    : address;
