import type { MessageInitShape } from '@bufbuild/protobuf';
import type { SourceRefSchema } from '#schema/agent/summary/v1/evidence_pb.ts';
import type { TranscriptSpeakerSchema } from '#schema/agent/summary/v1/speaker_pb.ts';
import type { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { Section } from '../summary/section.ts';

/** A conversation of the sample account, as somebody would write it down. */
export interface Conversation {
  title: string;
  language: string;
  /** When it took place: so many days before the first start, at this hour. */
  daysAgo: number;
  hour: number;
  /** Names by key; the account's owner is `sam`. */
  speakers: Record<string, string>;
  lines: [speaker: string, text: string][];
  /** What was handed out with it. */
  handouts?: { filename: string; mimeType: string; sourceType: SourceType; content: string }[];
  /** One or two sentences for the list. */
  summary: string;
  sections: (cite: Cite) => Section[];
  /** The summary in other languages, section by section. */
  translations?: { title: string; language: string; sections: (cite: Cite) => Section[] }[];
}

/** Ties what a summary says to what was said. */
export interface Cite {
  /** The line that holds these words. */
  said(words: string): MessageInitShape<typeof SourceRefSchema>[];
  who(speaker: string): MessageInitShape<typeof TranscriptSpeakerSchema>;
}
