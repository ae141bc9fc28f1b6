import { getAppVersion, getDesktopInfo } from '#hosts/facts.ts';
import type { DeviceIdentity } from './createDeviceChannel.ts';
import { getProjectsBridge } from './projectsBridge.ts';

const platforms: Record<string, DeviceIdentity['platform']> = {
  darwin: 'macos',
  win32: 'windows',
};

export const devicePlatform = (): DeviceIdentity['platform'] =>
  platforms[getDesktopInfo()?.platform ?? ''] ?? 'linux';

/** Returns the data with which this computer identifies itself to the service. */
export async function deviceIdentity(): Promise<DeviceIdentity> {
  const bridge = getProjectsBridge();
  if (!bridge) throw new Error('desktop projects bridge unavailable');
  const { deviceId, deviceName } = await bridge.device();
  return { deviceId, deviceName, platform: devicePlatform(), appVersion: getAppVersion() };
}
