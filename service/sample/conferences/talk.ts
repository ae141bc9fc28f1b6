import type { SpeakerKnowledge } from '../../conferences/broadcastRecording.ts';

/** Languages of all talks. The first language is spoken, the others are translations. */
export const talkLanguages = ['en', 'zh', 'es', 'fr', 'ja', 'ko'] as const;

/** The same text in all languages, in the order of `talkLanguages`. */
export type Words = [string, string, string, string, string, string];

/** A sample talk. `tools/generators/talks.ts` has generated its sound and video. */
export interface Talk {
  /** Name of the talk's files, without extension. */
  name: string;
  title: Words;
  speakers: Record<string, { name: string; speakerId: string; voice: string }>;
  lines: [speaker: string, ...words: Words][];
  knowledge?: SpeakerKnowledge[];
  /** Chapters of the summary. Each point begins with the spoken words that it quotes. */
  chapters: { title: Words; points: [quoted: string, ...words: Words][] }[];
}
