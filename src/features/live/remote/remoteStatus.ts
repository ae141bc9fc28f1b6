import { capturePhase } from '#features/recorderState/activeRecordings/capturePhase.ts';
import type { ActiveRecordingSession } from '#features/recorderState/activeRecordings/records.ts';
import type { TextKey } from '#i18n/keys.ts';

export type RemoteStatus = 'recording' | 'paused' | 'unknown' | 'finishing';

export const remoteStatusLabels: Record<RemoteStatus, TextKey> = {
  recording: 'record.remoteRecording',
  paused: 'microphone.paused',
  unknown: 'record.remoteStatusUnknown',
  finishing: 'record.finalSummaryGenerating',
};

interface Signs {
  recording: ActiveRecordingSession['recording'];
  /** Whether the recording has ended, but its summary isn't finished. */
  finishing: boolean;
  /** Whether the other device or this one has lost its connection to the service. */
  lost: boolean;
}

export function remoteStatus({ recording, finishing, lost }: Signs): RemoteStatus {
  if (finishing) return 'finishing';
  return capturePhase(lost ? undefined : (recording?.state ?? 'active')) ?? 'unknown';
}

/** Returns the title of a recording, or undefined if its title is only an id. */
export const remoteTitle = ({ summary_run, moment }: ActiveRecordingSession): string | undefined =>
  [summary_run.title, moment.title].find(
    (title) => title?.trim() && title !== summary_run.session_id,
  );
