import { TranscriptionMode } from '#schema/vorlane/recording/v1/context_pb.ts';
import type { TranscriptionModeChoice } from './state.ts';

export const DEFAULT_REALTIME_TRANSCRIPTION_MODE: TranscriptionModeChoice = 'diarized';

export const realtimeTranscriptionModeChoice = (text: string): TranscriptionModeChoice =>
  text === 'multilingual' ? 'multilingual' : 'diarized';

/**
 * Whether the transcript separates the speakers. With many languages in one conversation, not every service can do so.
 */
export const realtimeModeDiarizes = (
  mode: TranscriptionModeChoice,
  withMultilingualSpeakers = false,
): boolean => mode !== 'multilingual' || withMultilingualSpeakers;

export const realtimeTranscriptionOptions = (
  mode: TranscriptionModeChoice = DEFAULT_REALTIME_TRANSCRIPTION_MODE,
): TranscriptionMode =>
  mode === 'multilingual' ? TranscriptionMode.MULTILINGUAL : TranscriptionMode.DIARIZED;
