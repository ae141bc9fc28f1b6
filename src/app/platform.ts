import { getDesktopHost } from '#hosts/desktop/host.ts';
import { getMobilePlatform } from '#hosts/mobile.ts';
import { buildConfig } from '#base/buildConfig.ts';
import { isChromiumBrowser } from '#ui/glass/browser.ts';

/** Whether this is the bundle that the mobile shell carries. */
export const isShellBuild = buildConfig.target === 'shell';

const windowId = getDesktopHost()?.windowId ?? 'main';

export const isMainWindow = windowId === 'main';

/** The desktop's floating transcript runs this client too, but neither a session nor pages. */
export const isTranscriptWindow = windowId === 'transcript';

/**
 * An iPhone zooms into a small text as soon as it is edited, unless the page names a largest scale. Fingers zoom in all
 * the same.
 */
export function keepScale(): void {
  if (!/iPhone|iPod/.test(navigator.userAgent)) return;
  document.querySelector<HTMLMetaElement>('meta[name=viewport]')!.content += ', maximum-scale=1';
}

/** Tells the style sheet where it is drawn. */
export function markPlatform(root: HTMLElement): void {
  const android = isShellBuild || /android/i.test(navigator.userAgent);
  root.dataset.platform = android ? 'android' : 'web';
  if (isShellBuild && getMobilePlatform() === 'ios') root.dataset.vorlaneIosWebview = '';
  if (!isChromiumBrowser()) root.dataset.backdropUrl = 'none';
}
