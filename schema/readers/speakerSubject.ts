/*
 * Turns a SpeakerSubject value into its lower-case word, or 'unspecified' if it is missing, zero
 * or unknown.
 */
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import { enumWord, type WordOf } from './enumWords.ts';

export type SpeakerSubjectName = WordOf<typeof SpeakerSubject> | 'unspecified';

export const speakerSubjectName = (subject?: SpeakerSubject): SpeakerSubjectName =>
  enumWord(SpeakerSubject, subject) ?? 'unspecified';
