import type {
  LiveSummaryBlockKind,
  LiveSummaryBlockType,
  LiveSummaryContentFormat,
} from '#schema/agent/summary/v1/live_summary_pb.ts';
import type { LiveSummaryState } from '#schema/agent/summary/v1/live_summary_progress_pb.ts';
import type { WordOf } from '#schema/readers/enumWords.ts';
import type { JsonSpeakerMention } from '#models/speakers/jsonSpeakerMentions.ts';
import type { SpeakerMention, SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';

export interface TextTranslation {
  language: string;
  text: string;
}

export interface MarkdownTranslation {
  language: string;
  markdown: string;
}

/** A line of the transcript that a branch of a causal analysis rests on. */
export interface LiveSummaryCausalSource {
  text: string;
  speaker?: string;
  locator: { kind: 'transcript'; segment_id: string; start_ms: number; duration_ms: number };
}

/** A block as the service wrote it, with what is needed to write it again when a speaker gets another name. */
export interface LiveSummaryBlockIdentity {
  names: Record<string, string>;
  run_id?: string;
  markdown: string;
  markdown_mentions: SpeakerMention[];
  content: string;
  content_mentions: SpeakerMention[];
  /** Of content that is JSON. */
  json_mentions: JsonSpeakerMention[];
}

export interface LiveSummaryBlock {
  block_id: string;
  block_type: WordOf<typeof LiveSummaryBlockType> | 'unspecified';
  /** Of a point. */
  kind?: WordOf<typeof LiveSummaryBlockKind> | 'unspecified';
  /** What is shown: a translation while `translated`, else the same as `fallback_markdown`. */
  markdown: string;
  fallback_markdown?: string;
  translated?: boolean;
  translations?: MarkdownTranslation[];
  content_format?: WordOf<typeof LiveSummaryContentFormat> | 'unspecified';
  /** `content` and its kin hold what is no Markdown: a plain text, or the JSON of a table, a timeline and so on. */
  content?: string;
  fallback_content?: string;
  content_translated?: boolean;
  content_translations?: TextTranslation[];
  /** The lines of the live transcript that the block rests on. */
  segment_ids: string[];
  /** Of a causal analysis, which refers to them by place: a line that is gone leaves its place empty. */
  causal_sources?: (LiveSummaryCausalSource | undefined)[];
  identity?: LiveSummaryBlockIdentity;
}

/** What one connection to the transcription service has written. */
export interface LiveSummaryTransportState {
  markdown: string;
  /** Empty for a summary that is one text. */
  blocks: LiveSummaryBlock[];
  /** Of the last change; 0 before the first. */
  revision: number;
  final: boolean;
  /** A change is missing: only a full one can go on. */
  desynced: boolean;
  interrupted: boolean;
  /** The one text is a translation. */
  translated: boolean;
  /** The one text as the service wrote it. */
  markdown_identity?: SpeakerMentionIdentity;
}

/** What writes the summary, as the transcription session reports it. */
export interface LiveSummaryProgress {
  state: WordOf<typeof LiveSummaryState>;
  session_id: string;
  received_input_revision: number;
  processed_input_revision: number;
  /** In milliseconds since the epoch. */
  updated_at: number;
  incomplete: boolean;
}

/** What writes the summary, as the summary run reports it. */
export interface NativeLiveSummaryProgress {
  run_id: string;
  /** Decimal text. */
  revision: string;
  state: WordOf<typeof LiveSummaryState>;
  accepted_input_sequence: number;
  applied_input_sequence: number;
  evaluated_input_sequence: number;
  updated_at: number;
  incomplete: boolean;
}

/** What earlier connections wrote stays as it is. */
export type FrozenLiveSummary = Pick<
  LiveSummaryTransportState,
  'markdown' | 'blocks' | 'markdown_identity'
>;

/** The live summary of one recording. After an interruption it joins what the earlier and the current connection wrote. */
export interface LiveSummaryModel extends LiveSummaryTransportState {
  /** Part of the recording never reached the summary. */
  incomplete: boolean;
  progress?: LiveSummaryProgress;
  nativeProgress?: NativeLiveSummaryProgress;
  previousTransports?: FrozenLiveSummary;
  currentTransport?: LiveSummaryTransportState;
}

export const emptyTransport: LiveSummaryTransportState = {
  markdown: '',
  blocks: [],
  revision: 0,
  final: false,
  desynced: false,
  interrupted: false,
  translated: false,
};

export const emptyLiveSummary: LiveSummaryModel = { ...emptyTransport, incomplete: false };

export const isLiveSummaryIncomplete = ({
  incomplete,
  progress,
  nativeProgress,
}: LiveSummaryModel): boolean =>
  incomplete || Boolean(progress?.incomplete) || Boolean(nativeProgress?.incomplete);

export const paragraphs = (texts: readonly string[]): string => texts.join('\n\n');

export const joinBlockMarkdown = (blocks: readonly LiveSummaryBlock[]): string =>
  paragraphs(blocks.map(({ markdown }) => markdown));
