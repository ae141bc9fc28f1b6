import { buildConfig, effectiveSiteOrigin } from '#base/buildConfig.ts';
import { type DesktopHostInfo, getDesktopHost, getOlderDesktopHost } from './desktop/host.ts';
import { getHarmonyHostInfo, isHarmonyHost } from './harmonyHost.ts';
import { isAppleMobileDevice, isMobileUserAgent } from './visitorDevice.ts';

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

/** Whether a native application shows this page, and not a browser or the mini program. */
export const isNativeShell = (): boolean =>
  buildConfig.target === 'shell' || isDesktopHost() || isHarmonyHost();

const isPhoneOrTablet = (): boolean =>
  isMobileUserAgent(navigator.userAgent) ||
  isAppleMobileDevice(navigator.userAgent, navigator.maxTouchPoints);

/**
 * Whether a tab stays open until the user closes it. Native applications can be quit, and phones and tablets close
 * pages to free memory.
 */
export const hasLastingTabs = (): boolean => !isNativeShell() && !isPhoneOrTablet();

/** Returns the version of the native application, or of this client if there is none. */
export const getAppVersion = (): string =>
  getDesktopInfo()?.appVersion || getHarmonyHostInfo()?.appVersion || buildConfig.appVersion;

/** Returns the origin for links that the user shares with other people. */
export const getPublicSiteOrigin = (): string =>
  getDesktopInfo()?.publicSiteOrigin || effectiveSiteOrigin();

/**
 * Whether this client was built for browsers and doesn't run in HarmonyOS. Only then can WeChat return to a page of the
 * site.
 */
export const isPlainBrowserBuild = (): boolean =>
  buildConfig.target === 'browser' && !isHarmonyHost();
