import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import type { TranscribeStatus } from '#features/recorder/state.ts';

/** Tells the user how live transcription stands. */
export const showTranscribeStatus = (
  transcribeStatus: TranscribeStatus,
  transcribeReconnecting = false,
): void => useRecorderStore.setState({ transcribeStatus, transcribeReconnecting });
