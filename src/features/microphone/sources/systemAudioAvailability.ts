/*
 * Tells from the host alone whether system audio can be recorded; the first host that matches
 * decides, so a shell build without the Android plugin doesn't fall back to screen sharing.
 */
import { buildConfig } from '#base/buildConfig.ts';
import { getSystemAudioAdapter } from '#hosts/desktop/systemAudio.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import { isHarmonyHost } from '#hosts/harmonyHost.ts';
import { canShareSound, getAndroidSystemAudioPlugin } from '../devices/recordingHost.ts';

/** Whether the sound that the device plays can be recorded. */
export function isSystemAudioCaptureAvailable(): boolean {
  if (isHarmonyHost()) return false;
  if (buildConfig.target === 'shell') return getAndroidSystemAudioPlugin() !== undefined;
  return isDesktopHost() ? getSystemAudioAdapter() !== undefined : canShareSound();
}
