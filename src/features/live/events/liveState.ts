import { emptyLiveSummary, type LiveSummaryModel } from '#records/liveSummary/model.ts';
import type { LiveTranscriptSegment } from '#records/transcripts/liveTranscriptSegment.ts';
import type { SpeakerMap } from '#records/speakers/map/speakerMap.ts';
import type { FollowedRecording } from './recordingState.ts';

/** What is shown of a recording that others make, or another device of the user. */
export interface ConferenceLiveState {
  segments: LiveTranscriptSegment[];
  /** The line that is still spoken. */
  partial?: LiveTranscriptSegment;
  summary: LiveSummaryModel;
  /** The run that all of it belongs to. */
  runId?: string;
  recording?: FollowedRecording;
  speakerMap?: SpeakerMap;
}

export const EMPTY_CONFERENCE_LIVE_STATE: ConferenceLiveState = {
  segments: [],
  summary: emptyLiveSummary,
};
