import { buildConfig } from '#base/buildConfig.ts';
import { getSystemAudioAdapter } from '#hosts/desktop/systemAudio.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import { isHarmonyHost } from '#hosts/harmonyHost.ts';
import { canShareSound, getAndroidSystemAudioPlugin } from '../devices/recordingHost.ts';

/** Whether a recording can hold what the device plays. */
export function isSystemAudioCaptureAvailable(): boolean {
  if (isHarmonyHost()) return false;
  if (buildConfig.target === 'shell') return getAndroidSystemAudioPlugin() !== undefined;
  return isDesktopHost() ? getSystemAudioAdapter() !== undefined : canShareSound();
}
