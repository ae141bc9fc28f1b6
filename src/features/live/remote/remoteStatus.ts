import type { ActiveRecordingSession } from '#features/recorderState/activeRecordings/records.ts';
import type { TextKey } from '#i18n/keys.ts';

export type RemoteStatus = 'recording' | 'paused' | 'unknown' | 'finishing';

/** What the user reads about a recording that runs elsewhere. */
export const remoteStatusLabels: Record<RemoteStatus, TextKey> = {
  recording: 'record.remoteRecording',
  paused: 'microphone.paused',
  unknown: 'record.remoteStatusUnknown',
  finishing: 'record.finalSummaryGenerating',
};

interface Signs {
  recording: ActiveRecordingSession['recording'];
  /** The recording has ended, and its summary is awaited. */
  finishing: boolean;
  /** Nobody hears of the other device, or this one has lost its connection. */
  lost: boolean;
}

export function remoteStatus({ recording, finishing, lost }: Signs): RemoteStatus {
  if (finishing) return 'finishing';
  switch (lost ? undefined : (recording?.state ?? 'active')) {
    case 'active':
    case 'resuming':
      return 'recording';
    case 'pausing':
    case 'paused':
      return 'paused';
    default:
      return 'unknown';
  }
}

/** What the recording is called. The service first names it after its own session, which tells nobody anything. */
export const remoteTitle = ({ summary_run, moment }: ActiveRecordingSession): string | undefined =>
  [summary_run.title, moment.title].find(
    (title) => title?.trim() && title !== summary_run.session_id,
  );
