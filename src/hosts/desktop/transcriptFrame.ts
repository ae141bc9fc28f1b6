import { isRecord } from '#base/isRecord.ts';

interface Translation {
  language: string;
  text: string;
}

export interface TranscriptFrameLine {
  id: string;
  text: string;
  /** The original text, if `text` is a translation. */
  originalText?: string;
  speaker: string;
  speakerToneKey: string;
  translations: Translation[];
  speaker_id?: string;
  speaker_scope_id?: string;
  source_speaker_id?: string;
  speaker_subject?: string;
  speaker_key?: string;
  partial?: boolean;
  start_ms?: number;
  segment_id?: string;
}

/** A block of the live summary. */
interface TranscriptFrameBlock {
  identity?: unknown;
  block_id: string;
  block_type: string;
  /** Set for blocks of the type "point", such as "decision". */
  kind?: string;
  markdown: string;
  fallback_markdown?: string;
  translated?: boolean;
  content_format?: string;
  content?: string;
  fallback_content?: string;
  content_translated?: boolean;
  segment_ids: string[];
  causal_sources?: unknown[];
}

/** Everything that the floating transcript shows. Each frame replaces the one before. */
export interface TranscriptFrame {
  phase: 'starting' | 'recording';
  paused: boolean;
  pauseStatus?: string;
  recordingControlBusy: boolean;
  pauseLabel: string;
  connectionState: 'connected' | 'reconnecting' | 'disconnected' | 'connecting';
  connectionLabel: string;
  /** In seconds, at the time `elapsedUpdatedAtMs`. The window itself continues the count. */
  elapsed: number;
  elapsedUpdatedAtMs: number;
  lines: TranscriptFrameLine[];
  lineCount: number;
  partialSegment: TranscriptFrameLine | null;
  interim: string;
  audioDropped: boolean;
  speakerCount: number;
  speakerToneKeys: string[];
  transcriptLanguage?: string;
  transcriptLanguageReady: boolean;
  transcriptLanguages: string[];
  transcriptLanguageBusy: boolean;
  transcriptLanguageError: string;
  mode: 'transcript' | 'summary';
  summaryMarkdown: string;
  /** The people that the summary mentions. */
  summaryMarkdownIdentity?: unknown;
  summaryBlocks: TranscriptFrameBlock[];
  summaryStatus: {
    final: boolean;
    desynced: boolean;
    interrupted: boolean;
    incomplete: boolean;
    progress?: unknown;
  };
  summaryLanguage: string;
  /** These fields carry the colours and the theme of the main window. */
  summarySeed: string;
  summarySkin: string;
  summaryAppearance: string;
  ui2Theme: string;
}

/** Parses a message from the main window to the floating transcript. */
export function parseTranscriptFrameMessage(message: unknown): TranscriptFrame | undefined {
  if (!isRecord(message) || message.type !== 'transcript-frame') return undefined;
  const { frame } = message;
  if (!isRecord(frame) || !Array.isArray(frame.lines)) return undefined;
  return frame.phase === 'starting' || frame.phase === 'recording'
    ? (frame as unknown as TranscriptFrame)
    : undefined;
}
