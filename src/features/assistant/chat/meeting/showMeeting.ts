import { openBesidePage } from '../../reviewPane.ts';
import type { ThreadMeeting } from './useThreadMeeting.ts';

/** Opens the meeting of a thread beside the chat. */
export function showMeeting({ reference, title }: ThreadMeeting): void {
  if (reference.kind === 'recording')
    openBesidePage({ kind: 'liveRecording', recordingKey: reference.key, title });
  else openBesidePage({ kind: 'moment', momentId: reference.id, title });
}
