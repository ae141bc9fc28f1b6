/*
 * Describes the audio of the sample meeting, which is either a credited recording or one with
 * synthetic voices. An environment variable makes that choice once, when the module loads, and the
 * credit, size and duration all follow from it.
 */
import { effectiveSiteOrigin } from '#base/buildConfig.ts';
import type { MomentRecording } from '#models/moments/recording.ts';
import speech from './speech.json';

/** The source and the licence of the sample recording. Undefined if its voices are synthetic. */
export const recordingCredit = import.meta.env.VITE_DEMO_RECORDING_SOURCE
  ? {
      source: import.meta.env.VITE_DEMO_RECORDING_SOURCE,
      license: import.meta.env.VITE_DEMO_RECORDING_LICENSE ?? '',
    }
  : undefined;

/**
 * The figures in speech.json apply only to the synthetic audio, so the credited recording has its
 * own constants. They must be updated together with the audio file.
 */
const measured = recordingCredit
  ? { size_bytes: 8_940_477, duration_sec: 2235 }
  : { size_bytes: speech.sizeBytes, duration_sec: Math.round(speech.durationMs / 1000) };

export const sampleDuration = measured.duration_sec;

/**
 * The address is the same for both recordings, so the deployed file has to match the chosen
 * figures.
 */
export const sampleRecording = (filename: string): MomentRecording => ({
  asset: {
    id: 0,
    uri: '',
    filename,
    mime_type: 'audio/mpeg',
    ...measured,
    source_type: 'audio',
  },
  download_url: `${effectiveSiteOrigin()}/demo/park-kickoff.mp3`,
});
