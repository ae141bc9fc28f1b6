import type { TextKey } from '#i18n/keys.ts';

/** Whether an interrupted recording of a session can be continued on this device. */
export const isConferenceSessionRecoverable = (isLive: boolean, hasPointer: boolean): boolean =>
  isLive || hasPointer;

interface ConferenceStart {
  resumeRequested: boolean;
  newBroadcastRequested: boolean;
  recoverable: boolean;
  live: boolean;
  hasMinutes: boolean;
}

/** Returns the message that explains why the session can't be recorded now, or undefined if it can. */
export function conferenceStartConflict(start: ConferenceStart): TextKey | undefined {
  if (start.recoverable) return undefined;
  if (start.resumeRequested && !start.newBroadcastRequested)
    return 'conference.record.recoveryUnavailable';
  if (start.live) return 'conference.record.alreadyLive';
  if (start.hasMinutes && !start.newBroadcastRequested)
    return 'conference.record.alreadyHasMinutes';
  return undefined;
}
