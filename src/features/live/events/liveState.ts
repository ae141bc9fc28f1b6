import { emptyLiveContent } from '#models/live/emptyLiveContent.ts';
import type { LiveContent } from '#models/live/liveContent.ts';
import type { FollowedRecording } from './recordingState.ts';

/** What is shown of a recording that others make, or another device of the user. */
export interface ConferenceLiveState extends LiveContent {
  recording?: FollowedRecording;
}

export const EMPTY_CONFERENCE_LIVE_STATE: ConferenceLiveState = emptyLiveContent;
