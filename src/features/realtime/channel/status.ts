import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import type { TranscribeStatus } from '#features/recorder/state.ts';

/** Tells the user how live transcription stands. One that is connecting may be on its way back. */
export const showTranscribeStatus = (
  transcribeStatus: TranscribeStatus,
  transcribeReconnecting = transcribeStatus === 'reconnecting',
): void => useRecorderStore.setState({ transcribeStatus, transcribeReconnecting });
