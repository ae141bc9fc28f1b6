import { singleFlight } from '#base/singleFlight.ts';

/** The URL of each skin's style sheet. Themes without a skin need none. */
const addresses: Record<string, string> = JSON.parse(import.meta.env.VITE_SKIN_SHEETS);

/** Loads the colours of a skin, or of the theme with the same id. */
export const loadSkinSheet = singleFlight(
  async (id: string): Promise<void> => {
    const address = addresses[id];
    if (!address) return;
    // `index.html` may have added the style sheet already. If loading has failed, add the style sheet again.
    const existing = document.querySelector<HTMLLinkElement>(`link[href="${address}"]`);
    if (existing?.sheet) return;
    existing?.remove();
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
