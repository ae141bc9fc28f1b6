import { buildConfig, effectiveSiteOrigin } from '#base/buildConfig.ts';
import { type DesktopHostInfo, getDesktopHost, getOlderDesktopHost } from './desktop/host.ts';
import { getHarmonyHostInfo, isHarmonyHost } from './harmonyHost.ts';

export const isDesktopHost = (): boolean =>
  getDesktopHost() !== undefined || getOlderDesktopHost()?.desktopRuntime === true;

export function getDesktopInfo(): DesktopHostInfo | undefined {
  const host = getDesktopHost();
  if (!host?.info) return getOlderDesktopHost();
  const { osVersion, arch, appVersion, publicOrigin } = host.info;
  return {
    platform: host.os,
    osVersion,
    architecture: arch,
    appVersion,
    publicSiteOrigin: publicOrigin,
  };
}

/** Whether an application of the user's device shows this page, and not a browser or the mini program. */
export const isNativeShell = (): boolean =>
  buildConfig.target === 'shell' || isDesktopHost() || isHarmonyHost();

/** Whether a tab lasts until its user closes it. Applications are quit, and phones end them when they need the room. */
export const hasLastingTabs = (): boolean => !isNativeShell();

/** The version of the application that the user runs: the native one, else that of this client. */
export const getAppVersion = (): string =>
  getDesktopInfo()?.appVersion || getHarmonyHostInfo()?.appVersion || buildConfig.appVersion;

/** The site that links for other people lead to. */
export const getPublicSiteOrigin = (): string =>
  getDesktopInfo()?.publicSiteOrigin || effectiveSiteOrigin();

/** Whether an ordinary browser shows this client, where WeChat can lead back to a page of the site. */
export const isPlainBrowserBuild = (): boolean =>
  buildConfig.target === 'browser' && !isHarmonyHost();
