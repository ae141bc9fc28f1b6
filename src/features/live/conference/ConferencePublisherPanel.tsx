import '#base/unbuilt.ts';
import type { FunctionComponent } from 'react';
import type { ConferenceRecordingTarget } from '#records/conferences/target.ts';

/** Sends the picture and the sound of a session to its audience. */
export const ConferencePublisherPanel: FunctionComponent<{
  target: ConferenceRecordingTarget;
}> = () => null;
