import { openBesidePage } from '../../reviewPane.ts';
import type { ThreadMeeting } from './useThreadMeeting.ts';

/** Opens what a thread is about beside it. */
export function showMeeting({ reference, title }: ThreadMeeting): void {
  if (reference.kind === 'recording')
    openBesidePage({ kind: 'liveRecording', recordingKey: reference.key, title });
  else openBesidePage({ kind: 'moment', momentId: reference.id, title });
}
