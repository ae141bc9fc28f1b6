import { abortableDelay } from '#base/abortable.ts';
import { buildConfig } from '#base/buildConfig.ts';
import { isRecord } from '#base/isRecord.ts';
import { isSecureAddress } from '#base/secureAddress.ts';
import {
  askDesktopRuntime,
  isDesktopRuntime,
  orderDesktopRuntime,
} from '#hosts/desktop/runtime.ts';
import { getMobilePlatform, getMobilePlugin, type MobilePlugins } from '#hosts/mobile.ts';
import { bareClient } from '#transport/calls/clients.ts';
import { getLatestRelease } from './latestRelease.ts';
import { isNewerVersion } from './version.ts';

type WebBundleUpdater = MobilePlugins['WebBundleUpdater'];

/** A newer version of this client that the shell has downloaded and can start. */
export interface PendingWebBundle {
  kind: 'mobile' | 'desktop';
  version: string;
  /** Where the mobile shell has stored the bundle. Empty on a desktop. */
  path: string;
}

const pollIntervalMs = 2000;
const pollLimitMs = 60_000;

const getUpdater = () =>
  getMobilePlugin('WebBundleUpdater', ['getInfo', 'install', 'activate', 'notifyReady']);

export async function readShellVersion(): Promise<string | null> {
  const info = await getUpdater()
    ?.getInfo()
    .catch(() => undefined);
  return info?.shellVersion || null;
}

async function readBundleChecksum(bundleUrl: string): Promise<string | undefined> {
  const url = new URL(bundleUrl);
  url.pathname += '.sha256';
  const { data } = await bareClient.get<string>(url.href, { responseType: 'text' });
  return /^\s*([0-9a-f]{64})(?!\S)/i.exec(data)?.[1]?.toLowerCase();
}

async function checkMobileBundle(updater: WebBundleUpdater): Promise<PendingWebBundle | null> {
  if (getMobilePlatform() === 'ios') return null;
  if ((await updater.getInfo()).apply === 'next-launch') return null;
  const { version, url: address } = await getLatestRelease('android-webbundle');
  if (!address || !isNewerVersion(version, buildConfig.appVersion)) return null;
  const url = address.startsWith('/') ? buildConfig.siteOrigin + address : address;
  // The checksum comes from the same server as the bundle, so only a secure connection protects both.
  const sha256 = isSecureAddress(url) ? await readBundleChecksum(url) : undefined;
  if (!sha256) return null;
  const { path } = await updater.install({ url, version, sha256 });
  return path ? { kind: 'mobile', version, path } : null;
}

/** Waits up to a minute until the desktop shell has downloaded a new bundle. */
async function pollDesktopBundle(): Promise<PendingWebBundle | null> {
  const end = Date.now() + pollLimitMs;
  while (Date.now() < end) {
    const status = await askDesktopRuntime('web-bundle-status');
    if (!status || status.apply === 'next-launch') return null;
    const version = isRecord(status.pending) ? status.pending.version : undefined;
    if (typeof version === 'string' && version) return { kind: 'desktop', version, path: '' };
    await abortableDelay(pollIntervalMs);
  }
  return null;
}

export async function checkWebBundle(): Promise<PendingWebBundle | null> {
  const updater = getUpdater();
  try {
    if (updater) return await checkMobileBundle(updater);
    return isDesktopRuntime() ? await pollDesktopBundle() : null;
  } catch {
    return null;
  }
}

/** Starts a bundle. Returns false if this fails. */
export async function applyWebBundle({ kind, path, version }: PendingWebBundle): Promise<boolean> {
  try {
    if (kind === 'mobile') {
      const updater = getUpdater();
      await updater?.activate({ path, version });
      return updater !== undefined;
    }
    return await orderDesktopRuntime('web-bundle-apply');
  } catch {
    return false;
  }
}

/**
 * Reports to the shell that this bundle has started without errors. Otherwise, the shell may return to the previous
 * bundle.
 */
export async function notifyWebBundleReady(): Promise<void> {
  try {
    const updater = getUpdater();
    if (updater) await updater.notifyReady();
    else if (isDesktopRuntime()) await orderDesktopRuntime('web-bundle-ready');
  } catch {
    // Without this message, the shell decides by itself whether to keep the bundle.
  }
}
