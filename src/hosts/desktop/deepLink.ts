/*
 * Brings the URLs that the desktop shell has received to the client. The `url` event only signals
 * that some are waiting, and `takePending` fetches them.
 */
import type { DeepLinkAdapter } from './adapters.ts';
import { subscribeHostListener } from './calls.ts';
import type { DesktopPlugins } from './contract.ts';
import { getOlderDesktopHost, getDesktopPlugin } from './host.ts';
import { onePerSource } from './onePerSource.ts';
import { isDesktopMainWindow } from './systemShell.ts';

const createDeepLinkAdapter = onePerSource((app: DesktopPlugins['App']): DeepLinkAdapter => ({
  takePending: async () => (await app.takeUrls()).urls,
  onPending: (callback) => subscribeHostListener(app, 'url', () => callback()),
}));

/**
 * In a window other than the main one the plugin is skipped, so just an older host can provide an
 * adapter there.
 */
export function getDeepLinkAdapter(): DeepLinkAdapter | undefined {
  const app = isDesktopMainWindow() ? getDesktopPlugin('App', ['takeUrls']) : undefined;
  return app ? createDeepLinkAdapter(app) : getOlderDesktopHost()?.deepLink;
}
