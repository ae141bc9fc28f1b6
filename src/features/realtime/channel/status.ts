import { useRecorderStore } from '#features/recording/recorderStore.ts';
import type { TranscribeStatus } from '#features/recording/core/state.ts';

/** Tells the user how live transcription stands. */
export const showTranscribeStatus = (
  transcribeStatus: TranscribeStatus,
  transcribeReconnecting = false,
): void => useRecorderStore.setState({ transcribeStatus, transcribeReconnecting });
