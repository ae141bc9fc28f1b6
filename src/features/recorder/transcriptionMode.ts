import { TranscriptionMode } from '#schema/vorlane/recording/v1/context_pb.ts';
import type { TranscriptionModeChoice } from './state.ts';

export const DEFAULT_REALTIME_TRANSCRIPTION_MODE: TranscriptionModeChoice = 'diarized';

export const realtimeTranscriptionModeChoice = (text: string): TranscriptionModeChoice =>
  text === 'multilingual' ? 'multilingual' : 'diarized';

/** Whether speakers are told apart. In many languages that is so only once a recording goes on from an earlier one. */
export const realtimeModeDiarizes = (mode: TranscriptionModeChoice, continued = false): boolean =>
  mode !== 'multilingual' || continued;

export const realtimeTranscriptionOptions = (
  mode: TranscriptionModeChoice = DEFAULT_REALTIME_TRANSCRIPTION_MODE,
): TranscriptionMode =>
  mode === 'multilingual' ? TranscriptionMode.MULTILINGUAL : TranscriptionMode.DIARIZED;
