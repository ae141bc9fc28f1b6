import { parseUrl } from '#base/parseUrl.ts';
import { isAppleMobileDevice } from '#hosts/visitorDevice.ts';
import type { DownloadManifest } from './downloadManifest.ts';

const appStoreHosts = ['apps.apple.com', 'itunes.apple.com'];

interface DownloadLink {
  link: string;
  /** Whether the link leads to the App Store. The texts beside the link depend on this. */
  appStore: boolean;
}

/**
 * Returns the link that the user should open in the phone's browser: Apple's page on iPhones and iPads, otherwise the
 * download page.
 */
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
