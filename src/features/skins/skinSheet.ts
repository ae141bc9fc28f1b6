import { singleFlight } from '#base/singleFlight.ts';

/**
 * The URLs of the style sheets by skin. Plain colour themes have none, because their colours belong to the main styles.
 */
const addresses: Record<string, string> = JSON.parse(import.meta.env.VITE_SKIN_SHEETS);

/** Loads the colours of a skin. The theme with the same id uses these colours, too. */
export const loadSkinSheet = singleFlight(
  async (id: string): Promise<void> => {
    const address = addresses[id];
    if (!address) return;
    // `index.html` may already have added this style sheet, but loading may have failed.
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
