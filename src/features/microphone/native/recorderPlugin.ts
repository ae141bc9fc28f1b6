import { getMobilePlatform, getMobilePlugin } from '#hosts/mobile.ts';
import { withTimeout } from '#hosts/withTimeout.ts';

export const NATIVE_RECORDER_MIME_TYPE = 'audio/mp4;codecs="mp4a.40.2"';

export const chunkMs = 200;

/**
 * The number of chunks that are read from the phone at once. The code that stores them must be able to hold all of
 * them.
 */
export const chunksPerRead = 30;

/** Waits for the phone for a limited time, so that a phone that doesn't answer can't block the recorder. */
export const answerOfPhone = <Answer>(answer: Promise<Answer>): Promise<Answer> =>
  withTimeout(answer, 20_000, 'NativeRecorder did not answer');

const sampleRates = [8000, 16_000, 24_000, 48_000];

export const getNativeRecorderPlugin = () =>
  getMobilePlugin('NativeRecorder', ['start', 'readChunks', 'ack']);

export const isNativeSampleRate = (sampleRate: number): boolean =>
  sampleRates.includes(Math.round(sampleRate));

export const isNativeRecorderAvailable = (sampleRate: number): boolean =>
  getNativeRecorderPlugin() !== undefined && isNativeSampleRate(sampleRate);

/** Whether the phone's recorder continues while the application is in the background. */
export async function canCaptureNativelyInBackground(): Promise<boolean> {
  const platform = getMobilePlatform();
  if (platform !== 'ios') return platform === 'android';
  try {
    const plugin = getMobilePlugin('RecordingKeepAlive', ['getStatus']);
    const status = plugin && (await withTimeout(plugin.getStatus(), 3000, 'No answer'));
    return status?.backgroundCapture === true;
  } catch {
    return false;
  }
}
