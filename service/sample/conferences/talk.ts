import type { SpeakerKnowledge } from '../../conferences/broadcastRecording.ts';

/** The languages of every talk: the one that is spoken, and those that it is translated into. */
export const talkLanguages = ['en', 'zh', 'es', 'fr', 'ja', 'ko'] as const;

/** The same words in each of these languages. */
export type Words = [string, string, string, string, string, string];

/** A talk that was spoken once: see `tools/generators/talks.ts`. */
export interface Talk {
  /** Names its sound and picture. */
  name: string;
  title: Words;
  speakers: Record<string, { name: string; speakerId: string; voice: string }>;
  lines: [speaker: string, ...words: Words][];
  knowledge?: SpeakerKnowledge[];
  /** What is worth keeping of it; each point quotes some of the first language's words. */
  chapters: { title: Words; points: [quoted: string, ...words: Words][] }[];
}
