/*
 * This code measures the loudness of one microphone through an audio analyser, about every 80 ms.
 * The promise settles once the measuring is set up, not when it ends; from then on the signal is
 * what stops the frames, the stream and the audio context.
 */
import { createAudioContext } from '../audio/context.ts';
import { stopStreamTracks } from './devices.ts';
import { ensureMicrophoneAccess } from './guard.ts';
import { openMicrophoneStream } from './openStream.ts';

const sampleIntervalMs = 80;

function levelOf(samples: Float32Array): number {
  const squares = samples.reduce((sum, sample) => sum + sample * sample, 0);
  // The double root lifts quiet sounds: a steady amplitude of 0.04 has a mean square of 0.0016,
  // whose roots are 0.04 and 0.2, giving 0.4. From 0.25 upwards the result is 1.
  return Math.min(1, 2 * Math.sqrt(Math.sqrt(squares / samples.length)));
}

/** Opens a microphone and reports its level, from 0 to 1, until the signal is aborted. */
export async function followMicrophoneLevel(
  deviceId: string,
  signal: AbortSignal,
  onLevel: (level: number) => void,
): Promise<void> {
  const access = await ensureMicrophoneAccess('auto');
  if (access !== 'granted') throw new Error('Microphone permission not granted');
  const stream = await openMicrophoneStream(deviceId, signal);
  // A listener added after the abort would never be called, so the stream is stopped here.
  if (signal.aborted) return stopStreamTracks(stream);
  signal.addEventListener('abort', () => stopStreamTracks(stream));

  const context = createAudioContext();
  if (!context) throw new Error('AudioContext unsupported');
  signal.addEventListener('abort', () => void context.close().catch(() => {}));
  const analyser = new AnalyserNode(context, { fftSize: 1024 });
  context.createMediaStreamSource(stream).connect(analyser);
  void context.resume();

  const samples = new Float32Array(analyser.fftSize);
  // Starting one interval below zero lets the first frame take a sample at once.
  let sampledAt = -sampleIntervalMs;
  const sample = (time: number) => {
    if (signal.aborted) return;
    requestAnimationFrame(sample);
    if (time - sampledAt < sampleIntervalMs) return;
    sampledAt = time;
    analyser.getFloatTimeDomainData(samples);
    onLevel(levelOf(samples));
  };
  requestAnimationFrame(sample);
}
