import { t } from '#i18n/texts.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { createAudioContext } from '../audio/context.ts';
import { UserFacingError } from '../userFacingError.ts';

const recordedRate = 48_000;
const gaplessRates = [44_100, recordedRate];

/** Whether the browser records only `gaplessRates` without gaps. This is a fault of Chromium's AAC encoder. */
const needsGaplessRate = (): boolean =>
  'userAgentData' in navigator && MediaRecorder.isTypeSupported('audio/mp4;codecs=mp4a.40.2');

/** `latencyHint` is in seconds. A longer latency delays the end of a recording, and a shorter one uses more battery. */
const options = { latencyHint: 0.2, sinkId: { type: 'none' } } as const;

/** Creates the audio context in which a recording is mixed, with a sample rate that can be recorded without gaps. */
export function createMixAudioContext(): AudioContext | undefined {
  const context = createAudioContext(options);
  if (!context || gaplessRates.includes(context.sampleRate) || !needsGaplessRate()) return context;
  const resampled = createAudioContext({ ...options, sampleRate: recordedRate });
  if (resampled?.sampleRate !== recordedRate) {
    void resampled?.close();
    return context;
  }
  reportClientErrorThrottled('recording-capture', 'mix_context_resampled', {
    default_sample_rate: context.sampleRate,
    sample_rate: resampled.sampleRate,
  });
  void context.close();
  return resampled;
}

export function requireMixAudioContext(): AudioContext {
  const context = createMixAudioContext();
  if (!context) throw new UserFacingError(t('errors.browserNoMix'));
  return context;
}

export function createMonoOutput(context: AudioContext): MediaStreamAudioDestinationNode {
  const output = context.createMediaStreamDestination();
  output.channelCount = 1;
  return output;
}
