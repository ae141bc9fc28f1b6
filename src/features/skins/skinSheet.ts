import { singleFlight } from '#base/singleFlight.ts';

/** Where the style sheet of each skin lies. The colours of the plain themes come with the application. */
const addresses: Record<string, string> = JSON.parse(import.meta.env.VITE_SKIN_SHEETS);

/** Brings the colours of a skin, or of the theme named after it, into the page. */
export const loadSkinSheet = singleFlight(
  async (id: string): Promise<void> => {
    const address = addresses[id];
    if (!address) return;
    // The boot page may have asked for it already, in vain.
    const asked = document.querySelector<HTMLLinkElement>(`link[href="${address}"]`);
    if (asked?.sheet) return;
    asked?.remove();
    const link = document.createElement('link');
    Object.assign(link, { rel: 'stylesheet', href: address });
    await new Promise<void>((resolve, reject) => {
      link.addEventListener('load', () => resolve());
      link.addEventListener('error', () => {
        link.remove();
        reject(new Error(`The colours of ${id} could not be loaded`));
      });
      document.head.append(link);
    });
  },
  (id) => id,
);
