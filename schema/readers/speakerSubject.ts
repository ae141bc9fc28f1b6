import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';

export type SpeakerSubjectName = 'self' | 'other' | 'unspecified';

export function speakerSubjectName(subject?: SpeakerSubject): SpeakerSubjectName {
  if (subject === SpeakerSubject.SELF) return 'self';
  return subject === SpeakerSubject.OTHER ? 'other' : 'unspecified';
}
