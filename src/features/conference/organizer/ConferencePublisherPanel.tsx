import '#base/unbuilt.ts';
import type { FunctionComponent } from 'react';
import type { ConferenceRecordingTarget } from '#features/recorder/conference/target.ts';

/** Sends the picture and the sound of a session to its audience. */
export const ConferencePublisherPanel: FunctionComponent<{
  target: ConferenceRecordingTarget;
}> = () => null;
