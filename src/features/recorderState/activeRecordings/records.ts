import { type Moment, parseMoment } from '#models/moments/moment.ts';
import { mapSummaryRun, type SummaryRun } from '#models/summary/run.ts';
import {
  type ActiveRecordingState,
  mapActiveRecordingState,
} from '#schema/readers/recordingState.ts';
import type { ListActiveRecordingSessionsResponse } from '#schema/vorlane/recording/v1/active_sessions_pb.ts';
import { invalidReply } from '#transport/calls/replyChecks.ts';

/** A recording that is running on one of the user's devices. */
export interface ActiveRecordingSession {
  moment: Moment;
  /** The run that writes the summary of the recording. */
  summary_run: SummaryRun;
  /** Undefined if the service doesn't manage the recording. */
  recording?: ActiveRecordingState;
}

export const parseActiveRecordingSessions = ({
  sessions,
}: ListActiveRecordingSessionsResponse): ActiveRecordingSession[] =>
  sessions.map(({ moment: momentMessage, summaryRun, recordingState }) => {
    if (!momentMessage || !summaryRun)
      throw invalidReply('active recording requires moment and summary_run');
    const moment = parseMoment(momentMessage);
    const summary_run = mapSummaryRun(summaryRun);
    if (!summary_run.session_id || moment.summary_run_id !== summary_run.run_id)
      throw invalidReply('active recording run linkage is inconsistent');
    const recording = recordingState && mapActiveRecordingState(recordingState);
    return { moment, summary_run, recording };
  });
