import type { TextKey } from '#i18n/keys.ts';
import { useLasting } from '#ui/status/useLasting.ts';
import { useRecorderStore } from './recorderStore.ts';
import { recordsEverything } from './recordingStatus.ts';

/** A weak network often loses the connection for a second, which needs no message. */
const shortGapMs = 2500;

/** Returns a message if live transcription has lost its connection for longer than `shortGapMs`. */
export function useConnectionLoss(): TextKey | undefined {
  const isLost = useLasting(
    useRecorderStore(({ transcribeStatus }) => transcribeStatus === 'reconnecting'),
    shortGapMs,
  );
  const isWhole = useRecorderStore(recordsEverything);
  if (!isLost) return undefined;
  return isWhole ? 'record.transcribeReconnectingWhole' : 'record.transcribeReconnecting';
}
