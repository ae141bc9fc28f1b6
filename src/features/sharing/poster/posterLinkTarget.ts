import { appRoutes } from '#routing/paths.ts';

const site = import.meta.env.VITE_VORLANE_SITE;

/** Returns the address for the QR code on a poster. Replaces links to the public site with its download page. */
export const posterLinkTarget = (address: string): string =>
  new URL(address).origin === site ? site + appRoutes.download : address;
