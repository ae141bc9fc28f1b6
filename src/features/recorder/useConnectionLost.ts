import { useLasting } from '#ui/status/useLasting.ts';
import { useRecorderStore } from './recorderStore.ts';

/** A weak network loses its connection for a second now and then, in milliseconds. */
const shortGap = 2500;

/** Whether live transcription has lost its connection for long enough to be worth a word. */
export const useConnectionLost = (): boolean =>
  useLasting(
    useRecorderStore(({ transcribeStatus }) => transcribeStatus === 'reconnecting'),
    shortGap,
  );
