import { createAudioContext } from '#features/microphone/audio/context.ts';
import { loadCaptureWorklet } from './workletPath.ts';

/** The sample rate that live transcription needs, in Hz. */
const sampleRate = 16_000;

let spare: AudioContext | undefined;

/**
 * The length of a frame, in seconds. A lower latency would wake up the device more often without delivering frames
 * earlier.
 */
const latencyHint = 0.2;

/** Creates a context without an output device, so that no loudspeaker is kept awake for sound that is never played. */
const create = () => createAudioContext({ sampleRate, latencyHint, sinkId: { type: 'none' } });

/** Starts the audio thread for live transcription in advance, so that it loads while the microphone opens. */
export function startSpareContext(): void {
  spare ??= create();
  // If this fails, `openBrowserPath` captures the sound with `openScriptPath` instead.
  if (spare) loadCaptureWorklet(spare).catch(() => {});
}

/** Returns the context that was started in advance, or a new one. */
export function takeTranscriptionContext(): AudioContext | undefined {
  const context = spare ?? create();
  spare = undefined;
  return context;
}

/** Closes the context that was started in advance, if it wasn't used. */
export function closeSpareContext(): void {
  spare?.close().catch(() => {});
  spare = undefined;
}
