/*
 * Maps the names `self` and `other` to the speaker subjects of the schema.
 */
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';

export const speakerSubjectMap = {
  self: SpeakerSubject.SELF,
  other: SpeakerSubject.OTHER,
};
