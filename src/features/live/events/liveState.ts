import { emptyLiveContent } from '#models/live/emptyLiveContent.ts';
import type { LiveContent } from '#models/live/liveContent.ts';
import type { FollowedRecording } from './recordingState.ts';

/** The live content of a recording that is made by somebody else, or on another device of the user. */
export interface ConferenceLiveState extends LiveContent {
  recording?: FollowedRecording;
}

export const EMPTY_CONFERENCE_LIVE_STATE: ConferenceLiveState = emptyLiveContent;
