import type { MessageInitShape } from '@bufbuild/protobuf';
import type { SourceRefSchema } from '#schema/agent/summary/v1/evidence_pb.ts';
import type { TranscriptSpeakerSchema } from '#schema/agent/summary/v1/speaker_pb.ts';
import type { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { Section } from '../summary/section.ts';

/** A conversation of the sample account, with its transcript and summary. */
export interface Conversation {
  title: string;
  language: string;
  /** Number of days before the first start on which the conversation took place. `hour` is the time of day. */
  daysAgo: number;
  hour: number;
  /** Names of the speakers by key. The owner of the sample account has the key `sam`. */
  speakers: Record<string, string>;
  lines: [speaker: string, text: string][];
  /** Files that are attached to the conversation. */
  handouts?: { filename: string; mimeType: string; sourceType: SourceType; content: string }[];
  /** One or two sentences for the list of moments. */
  summary: string;
  sections: (cite: Cite) => Section[];
  /** Translations of the summary, with the same sections. */
  translations?: { title: string; language: string; sections: (cite: Cite) => Section[] }[];
}

/** Functions that link a summary to the transcript. */
export interface Cite {
  /** Returns a reference to the line that contains these words. Throws if there is none. */
  said(words: string): MessageInitShape<typeof SourceRefSchema>[];
  who(speaker: string): MessageInitShape<typeof TranscriptSpeakerSchema>;
}
