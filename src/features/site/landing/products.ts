import type { TextKey } from '#i18n/keys.ts';

export interface Product {
  id: 'vorlane' | 'pellumo' | 'sarnivo';
  name: string;
  blurbKey: TextKey;
  site: string;
  previewSite: string;
  /** URL of the logo, if there is one. */
  mark?: string;
}

export const products: readonly Product[] = [
  {
    id: 'vorlane',
    name: 'Vorlane',
    blurbKey: 'products.vorlane.blurb',
    site: import.meta.env.VITE_VORLANE_SITE,
    previewSite: import.meta.env.VITE_VORLANE_PREVIEW_SITE,
    mark: '/products/vorlane.png',
  },
  {
    id: 'pellumo',
    name: 'Pellumo',
    blurbKey: 'products.pellumo.blurb',
    site: import.meta.env.VITE_PELLUMO_SITE,
    previewSite: import.meta.env.VITE_PELLUMO_PREVIEW_SITE,
    mark: '/products/pellumo.png',
  },
  {
    id: 'sarnivo',
    name: 'Sarnivo',
    blurbKey: 'products.sarnivo.blurb',
    site: import.meta.env.VITE_SARNIVO_SITE,
    previewSite: import.meta.env.VITE_SARNIVO_PREVIEW_SITE,
  },
];

/** Returns the URL of a product's site. If this page is on a preview site, returns the preview site of the product. */
export const productUrl = (
  { site, previewSite }: Product,
  pageHost = window.location.hostname,
): string => (pageHost.startsWith('preview.') ? previewSite : site);
