import { singleFlight } from '#base/singleFlight.ts';

/** Where the style sheet of each skin lies. The colours of the plain themes come with the application. */
const addresses: Record<string, string> = JSON.parse(import.meta.env.VITE_SKIN_SHEETS);

/** Brings the colours of a skin, or of the theme named after it, into the page. Without them the page keeps plain ones. */
export const loadSkinSheet = singleFlight(
  async (id: string): Promise<void> => {
    const address = addresses[id];
    if (!address || document.querySelector(`link[href="${address}"]`)) return;
    const link = document.createElement('link');
    Object.assign(link, { rel: 'stylesheet', href: address });
    await new Promise<void>((resolve) => {
      link.addEventListener('load', () => resolve());
      link.addEventListener('error', () => {
        console.error(`[skin] the colours of ${id} could not be loaded`);
        link.remove();
        resolve();
      });
      document.head.append(link);
    });
  },
  (id) => id,
);
