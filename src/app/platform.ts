import { buildConfig } from '#base/buildConfig.ts';
import { getDesktopHost } from '#hosts/desktop/host.ts';
import { getMobilePlatform } from '#hosts/mobile.ts';
import { isChromiumBrowser } from '#ui/glass/browser.ts';

/** Whether this build of the client is part of the mobile shell. */
export const isShellBuild = buildConfig.target === 'shell';

const windowId = getDesktopHost()?.windowId ?? 'main';

export const isMainWindow = windowId === 'main';

/**
 * Whether this is the floating transcript of the desktop shell. Its window runs the client without a session or pages.
 */
export const isTranscriptWindow = windowId === 'transcript';

/** Keeps iPhones from zooming in when the user edits a small text. Users can still zoom in with two fingers. */
export function preventAutoZoom(): void {
  if (!/iPhone|iPod/.test(navigator.userAgent)) return;
  document.querySelector<HTMLMetaElement>('meta[name=viewport]')!.content += ', maximum-scale=1';
}

/** Sets attributes on the root element, by which the style sheets distinguish platforms. */
export function markPlatform(root: HTMLElement): void {
  const android = isShellBuild || /android/i.test(navigator.userAgent);
  root.dataset.platform = android ? 'android' : 'web';
  if (isShellBuild && getMobilePlatform() === 'ios') root.dataset.vorlaneIosWebview = '';
  if (!isChromiumBrowser()) root.dataset.backdropUrl = 'none';
}
