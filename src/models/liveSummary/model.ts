import type { JsonSpeakerMention } from '#models/speakers/jsonSpeakerMentions.ts';
import type { SpeakerMention, SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import type {
  LiveSummaryBlockKind,
  LiveSummaryBlockType,
  LiveSummaryContentFormat,
} from '#schema/agent/summary/v1/live_summary_pb.ts';
import type { LiveSummaryState } from '#schema/agent/summary/v1/live_summary_progress_pb.ts';
import type { WordOf } from '#schema/readers/enumWords.ts';

export interface TextTranslation {
  language: string;
  text: string;
}

export interface MarkdownTranslation {
  language: string;
  markdown: string;
}

/** A line of the transcript that supports a branch of a causal analysis. */
export interface LiveSummaryCausalSource {
  text: string;
  speaker?: string;
  locator: { kind: 'transcript'; segment_id: string; start_ms: number; duration_ms: number };
}

/** The original texts of a block, with the places that mention speakers. Used when a speaker gets another name. */
export interface LiveSummaryBlockIdentity {
  names: Record<string, string>;
  run_id?: string;
  markdown: string;
  markdown_mentions: SpeakerMention[];
  content: string;
  content_mentions: SpeakerMention[];
  /** The mentions in `content` if it is JSON. */
  json_mentions: JsonSpeakerMention[];
}

export interface LiveSummaryBlock {
  block_id: string;
  block_type: WordOf<typeof LiveSummaryBlockType> | 'unspecified';
  /** Set for blocks of the type "point". */
  kind?: WordOf<typeof LiveSummaryBlockKind> | 'unspecified';
  /** The text to show: a translation if `translated` is set, otherwise the same as `fallback_markdown`. */
  markdown: string;
  fallback_markdown?: string;
  translated?: boolean;
  translations?: MarkdownTranslation[];
  content_format?: WordOf<typeof LiveSummaryContentFormat> | 'unspecified';
  /** Text that is not Markdown: plain text, or the JSON of a table, a timeline or a similar diagram. */
  content?: string;
  fallback_content?: string;
  content_translated?: boolean;
  content_translations?: TextTranslation[];
  /** The lines of the live transcript on which the block is based. */
  segment_ids: string[];
  /**
   * The sources of a causal analysis. Its content refers to them by index, so a removed line leaves an undefined
   * element.
   */
  causal_sources?: (LiveSummaryCausalSource | undefined)[];
  identity?: LiveSummaryBlockIdentity;
}

/** The part of a live summary that arrived through one connection to the transcription service. */
export interface LiveSummaryTransportState {
  markdown: string;
  /** Empty if the summary is a single text. */
  blocks: LiveSummaryBlock[];
  /** The revision of the last update, or 0 before the first update. */
  revision: number;
  final: boolean;
  /** Set when an update is missing. Then only a full update can continue the summary. */
  desynced: boolean;
  interrupted: boolean;
  /** Whether `markdown` is a translation. Only used if the summary is a single text. */
  translated: boolean;
  /** The original of `markdown`, with the places that mention speakers. Only used if the summary is a single text. */
  markdown_identity?: SpeakerMentionIdentity;
}

/** The progress of the live summary, as the transcription session reports it. */
export interface LiveSummaryProgress {
  state: WordOf<typeof LiveSummaryState>;
  session_id: string;
  received_input_revision: number;
  processed_input_revision: number;
  /** In milliseconds since 1970. */
  updated_at: number;
  incomplete: boolean;
}

/** The progress of the live summary, as the run reports it. */
export interface NativeLiveSummaryProgress {
  run_id: string;
  /** A decimal number. */
  revision: string;
  state: WordOf<typeof LiveSummaryState>;
  accepted_input_sequence: number;
  applied_input_sequence: number;
  evaluated_input_sequence: number;
  updated_at: number;
  incomplete: boolean;
}

/** The part of a live summary from earlier connections, which gets no more updates. */
export type FrozenLiveSummary = Pick<
  LiveSummaryTransportState,
  'markdown' | 'blocks' | 'markdown_identity'
>;

/**
 * The live summary of a recording. After an interruption, it contains the parts from the earlier connections and from
 * the current connection.
 */
export interface LiveSummaryModel extends LiveSummaryTransportState {
  /** Whether a part of the recording has never reached the summary. */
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
