/*
 * Declares optional pause props for a control that returns null, whatever values they have.
 */
import '#base/unbuilt.ts';
import type { RecorderPauseReason } from '../controls/pauseReasons.ts';

export interface RecordingMicrophoneControlProps {
  paused?: boolean;
  pauseReason?: RecorderPauseReason;
}

/** Why the recording pauses. */
export const RecordingMicrophoneControl = (_props: RecordingMicrophoneControlProps): null => null;
