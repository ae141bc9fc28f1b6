import { isRecord } from '#base/isRecord.ts';
import { isSecureAddress } from '#base/secureAddress.ts';
import type { HarmonyBridge } from './harmonyMessages.ts';

export interface HarmonyHostInfo {
  protocolVersion: 1;
  platform: 'harmony';
  appVersion: string;
  siteOrigin: string;
}

export type HarmonyPlugins = Record<string, unknown>;

/** Newer hosts have plugins. Older hosts exchange messages with the page. */
type HarmonyHost =
  | { kind: 'appshell'; info: HarmonyHostInfo; plugins: HarmonyPlugins }
  | { kind: 'legacy'; info: HarmonyHostInfo; bridge: HarmonyBridge };

/** Returns what the host reports about itself, or undefined if a field is invalid. Throws if the text isn't JSON. */
export function readHarmonyHostInfo(
  host: unknown,
  pageOrigin: string,
): HarmonyHostInfo | undefined {
  if (!isRecord(host) || typeof host.getInfo !== 'function') return undefined;
  const text: unknown = host.getInfo();
  const info: unknown = typeof text === 'string' ? JSON.parse(text) : undefined;
  if (!isRecord(info) || info.protocolVersion !== 1 || info.platform !== 'harmony')
    return undefined;
  const { appVersion, siteOrigin } = info;
  if (typeof appVersion !== 'string' || appVersion.trim() === '') return undefined;
  if (siteOrigin !== pageOrigin || !isSecureAddress(siteOrigin)) return undefined;
  return { protocolVersion: 1, platform: 'harmony', appVersion, siteOrigin };
}

/** Returns the current host. Call this for each use, because a host may appear or disappear while the page is open. */
export function getHarmonyHost(): HarmonyHost | undefined {
  try {
    const page = window as unknown as Record<string, unknown>;
    if ('appshellNative' in page || 'appshell' in page) {
      const info = readHarmonyHostInfo(page.appshellNative, location.origin);
      const shell = page.appshell;
      if (!info || !isRecord(shell) || shell.platform !== 'harmony' || !isRecord(shell.plugins))
        return undefined;
      return { kind: 'appshell', info, plugins: shell.plugins };
    }
    const bridge = page.vorlaneHarmony;
    const info = readHarmonyHostInfo(bridge, location.origin);
    if (!info || !isRecord(bridge) || typeof bridge.postMessage !== 'function') return undefined;
    return { kind: 'legacy', info, bridge: bridge as unknown as HarmonyBridge };
  } catch {
    return undefined;
  }
}

export const getHarmonyHostInfo = (): HarmonyHostInfo | undefined => getHarmonyHost()?.info;

export const isHarmonyHost = (): boolean => getHarmonyHostInfo() !== undefined;
