import { getMobilePlugin } from '#hosts/mobile.ts';
import type { ResolvedAppearance } from './skinContext.ts';
import { rgbTokenToHex } from './tokens.ts';

function themeColorElement(): HTMLMetaElement {
  const present = document.head.querySelector<HTMLMetaElement>('meta[name="theme-color"]');
  if (present) return present;
  const created = document.createElement('meta');
  created.name = 'theme-color';
  document.head.append(created);
  return created;
}

function showThemeColor(appearance: ResolvedAppearance, token: string): void {
  const color = rgbTokenToHex(token);
  themeColorElement().content = color;
  getMobilePlugin('StatusBarTheme', ['setTheme'])
    ?.setTheme({ color, darkIcons: appearance === 'light' })
    .catch((failure: unknown) => console.error('[status-bar] 同步主题失败', failure));
}

let awaited = 0;

/**
 * Gives the browser's toolbar and the phone's status bar the colour of a design token. Waits for the next frame,
 * because reading the colour now would force the browser to calculate all styles.
 */
export function syncThemeColor(appearance: ResolvedAppearance, token: string): void {
  cancelAnimationFrame(awaited);
  awaited = requestAnimationFrame(() => {
    try {
      showThemeColor(appearance, token);
    } catch (failure) {
      console.error('[skin] the colours could not be refreshed', failure);
    }
  });
}
