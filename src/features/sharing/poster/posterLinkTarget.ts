import { appRoutes } from '#routing/paths.ts';

const site = import.meta.env.VITE_VORLANE_SITE;

/** Where the code on a poster leads: of the product's own site, to the page where one gets the application. */
export const posterLinkTarget = (address: string): string =>
  new URL(address).origin === site ? site + appRoutes.download : address;
