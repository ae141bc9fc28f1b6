import type { TextKey } from '#i18n/keys.ts';
import { useLasting } from '#ui/status/useLasting.ts';
import { useRecorderStore } from './recorderStore.ts';
import { hearsEverything } from './recordingStatus.ts';

/** A weak network loses its connection for a second now and then, in milliseconds. */
const shortGap = 2500;

/** What the user reads once live transcription has lost its connection for long enough to be worth a word. */
export function useConnectionLoss(): TextKey | undefined {
  const isLost = useLasting(
    useRecorderStore(({ transcribeStatus }) => transcribeStatus === 'reconnecting'),
    shortGap,
  );
  const isWhole = useRecorderStore(hearsEverything);
  if (!isLost) return undefined;
  return isWhole ? 'record.transcribeReconnectingWhole' : 'record.transcribeReconnecting';
}
