import type { DownloadManifest } from './downloadManifest.ts';
import { parseUrl } from '#base/parseUrl.ts';
import { isAppleMobileDevice } from '#hosts/visitorDevice.ts';

const appStoreHosts = ['apps.apple.com', 'itunes.apple.com'];

interface DownloadLink {
  link: string;
  /** It leads to the App Store, which the words around it then say. */
  appStore: boolean;
}

/** What to open in the phone's own browser: the page itself, or what Apple has for its devices. */
export function chooseMiniProgramDownloadLink(
  pageLink: string,
  manifest: DownloadManifest | undefined,
  userAgent: string,
  touchPoints?: number,
): DownloadLink {
  const listed = isAppleMobileDevice(userAgent, touchPoints) && manifest?.ios?.testflightUrl;
  const url = listed ? parseUrl(listed) : undefined;
  if (url?.protocol !== 'https:') return { link: pageLink, appStore: false };
  return { link: url.href, appStore: appStoreHosts.includes(url.hostname) };
}
