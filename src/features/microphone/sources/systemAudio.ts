import { getSystemAudioAdapter } from '#hosts/desktop/systemAudio.ts';
import { SpokenError } from '../spokenError.ts';
import { getAndroidSystemAudioPlugin } from '../devices/recordingHost.ts';
import { createAndroidSystemAudioCapture } from './androidSystemAudio.ts';
import { openDisplayAudio } from './displayAudio.ts';
import { isGivenUp, RecordingPermissionError } from './failures.ts';
import { type NativeSource, openNativeSystemAudio } from './nativeSystemAudio.ts';
import type { CaptureOptions, SystemAudioCapture } from './systemAudioCapture.ts';

/** On a desktop the user may find what is wrong in the system's settings. */
async function openFromHost(
  source: NativeSource,
  options: CaptureOptions,
): Promise<SystemAudioCapture> {
  try {
    return await openNativeSystemAudio(source, options);
  } catch (failure) {
    if (isGivenUp(failure)) throw failure;
    const { message } = failure as Error;
    throw source.host === 'desktop'
      ? new RecordingPermissionError('system-audio', message)
      : new SpokenError(message);
  }
}

export function openSystemAudio(
  onFailure: (message: string) => void,
  options: CaptureOptions = {},
): Promise<SystemAudioCapture> {
  if (getAndroidSystemAudioPlugin()) {
    const createSession = createAndroidSystemAudioCapture;
    return openFromHost({ host: 'android', createSession, onFailure }, options);
  }
  return getSystemAudioAdapter()
    ? openFromHost({ host: 'desktop', createSession: getSystemAudioAdapter, onFailure }, options)
    : openDisplayAudio(options);
}
