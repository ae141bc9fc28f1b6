/*
 * Describes the application, its host and the device in one message. `getClientInfo` asks the
 * desktop host first, then checks for Android, and otherwise describes the browser. The result is
 * built once and then copied for each caller.
 */
import { getAppVersion, getDesktopInfo } from '#hosts/facts.ts';
import { getMobilePlatform } from '#hosts/mobile.ts';
import { type ClientInfo, ClientInfoSchema, ClientPlatform } from '#schema/common/v1/client_pb.ts';
import { clone, create } from '#schema/runtime.ts';
import {
  androidDeviceModel,
  clipText,
  deviceClassFromUserAgent,
  parseUserAgentOs,
} from './userAgent.ts';

/**
 * The members that `create` accepts, so each host returns plain data and `getClientInfo` adds the
 * version.
 */
type Members = Parameters<typeof create<typeof ClientInfoSchema>>[1];

/** Returns data about the device that only newer browsers have. Other browsers only have the user agent. */
const browserHints = (): { platform?: string; mobile?: boolean } =>
  (navigator as { userAgentData?: object }).userAgentData ?? {};

/**
 * Undefined means that there is no desktop host, and lets `getClientInfo` go on to the others.
 */
export function desktopClientInfo(): Members | undefined {
  const host = getDesktopInfo();
  if (!host) return undefined;
  // Any platform other than "darwin" and "win32" is reported as Linux.
  const [platform, osName] =
    host.platform === 'darwin'
      ? [ClientPlatform.MACOS, 'macos']
      : host.platform === 'win32'
        ? [ClientPlatform.WINDOWS, 'windows']
        : [ClientPlatform.LINUX, 'linux'];
  return {
    platform,
    runtime: 'desktop',
    deviceClass: 'desktop',
    osName,
    osVersion: clipText(host.osVersion, 64),
    architecture: clipText(host.architecture, 32),
  };
}

function androidClientInfo(): Members {
  const { userAgent } = navigator;
  return {
    platform: ClientPlatform.ANDROID,
    runtime: 'mobile',
    deviceClass: deviceClassFromUserAgent(userAgent, browserHints().mobile),
    osName: 'android',
    osVersion: clipText(parseUserAgentOs(userAgent, 'android').version, 64),
    deviceModel: androidDeviceModel(userAgent),
  };
}

function browserClientInfo(): Members {
  const { userAgent, platform } = navigator;
  const hints = browserHints();
  // Uses `||` rather than `??`, so that an empty hint also falls back to the older `platform`.
  const system = parseUserAgentOs(userAgent, hints.platform || platform || '');
  return {
    platform: ClientPlatform.WEB,
    runtime: 'browser',
    deviceClass: deviceClassFromUserAgent(userAgent, hints.mobile),
    osName: clipText(system.name, 32),
    osVersion: clipText(system.version, 64),
  };
}

/**
 * Kept until the page is reloaded, so later changes to the user agent aren't seen.
 */
let cachedInfo: ClientInfo | undefined;

/** Returns the application, host and device, for events and sign-ups. */
export function getClientInfo(): ClientInfo {
  cachedInfo ??= create(ClientInfoSchema, {
    ...(desktopClientInfo() ??
      (getMobilePlatform() === 'android' ? androidClientInfo() : browserClientInfo())),
    appVersion: clipText(getAppVersion(), 64),
  });
  // Messages are mutable, so a caller that changed a shared one would change all later events.
  return clone(ClientInfoSchema, cachedInfo);
}
