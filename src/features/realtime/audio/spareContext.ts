import { createAudioContext } from '#features/microphone/audio/context.ts';
import { loadCaptureWorklet } from './workletPath.ts';

/** What live transcription is made for. */
const sampleRate = 16_000;

let spare: AudioContext | undefined;

/** In seconds: as long as what is made of it at once. To wake the device more often would bring nothing sooner. */
const latencyHint = 0.2;

/** Nobody hears it, so that no loudspeaker has to be kept awake for it. */
const create = () => createAudioContext({ sampleRate, latencyHint, sinkId: { type: 'none' } });

/** Starts the audio thread that live transcription will need. It loads while the microphone opens. */
export function startSpareContext(): void {
  spare ??= create();
  // Whoever takes the context learns of the failure.
  if (spare) loadCaptureWorklet(spare).catch(() => {});
}

/** The context that was started ahead, or a new one. */
export function takeTranscriptionContext(): AudioContext | undefined {
  const context = spare ?? create();
  spare = undefined;
  return context;
}

/** Nobody has taken it. */
export function closeSpareContext(): void {
  spare?.close().catch(() => {});
  spare = undefined;
}
