/*
 * Chooses where the system's sound comes from: the Android plugin first, then a desktop adapter,
 * and otherwise the browser's display capture. Desktop failures are turned into permission errors,
 * while the other two paths pass theirs on unchanged.
 */
import { getSystemAudioAdapter } from '#hosts/desktop/systemAudio.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { getAndroidSystemAudioPlugin } from '../microphone/recordingHost.ts';
import { createAndroidSystemAudioCapture } from './androidSystemAudio.ts';
import { openDisplayAudio } from './displayAudio.ts';
import { RecordingPermissionError } from './failures.ts';
import { openNativeSystemAudio } from './nativeSystemAudio.ts';
import type { CaptureOptions, SystemAudioCapture } from './systemAudioCapture.ts';

async function openDesktopSystemAudio(
  onFailure: (message: string) => void,
  options: CaptureOptions,
): Promise<SystemAudioCapture> {
  const source = { host: 'desktop', createSession: getSystemAudioAdapter, onFailure } as const;
  try {
    return await openNativeSystemAudio(source, options);
  } catch (failure) {
    // A cancelled start must stay recognisable as one, so it is rethrown before the rest is
    // wrapped. The wrapped error keeps the message, which is already worded for the user.
    if (isAbortError(failure) || (failure as Error).name === 'RecordingGateAbort') throw failure;
    throw new RecordingPermissionError('system-audio', (failure as Error).message);
  }
}

export function openSystemAudio(
  onFailure: (message: string) => void,
  options: CaptureOptions = {},
): Promise<SystemAudioCapture> {
  if (getAndroidSystemAudioPlugin()) {
    const createSession = createAndroidSystemAudioCapture;
    return openNativeSystemAudio({ host: 'android', createSession, onFailure }, options);
  }
  // This call only tests for an adapter. The session comes from a later call of the same function.
  return getSystemAudioAdapter()
    ? openDesktopSystemAudio(onFailure, options)
    : openDisplayAudio(options);
}
