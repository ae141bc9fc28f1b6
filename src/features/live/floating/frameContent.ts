import type { TranscriptFrame, TranscriptFrameLine } from '#hosts/desktop/transcriptFrame.ts';
import { emptyLiveSummary, type LiveSummaryModel } from '#models/liveSummary/model.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';

/** Converts a line from the main window. Restores the original text, because the main window may send a translation. */
const readLine = ({
  id,
  text,
  originalText = text,
  speakerToneKey,
  ...line
}: TranscriptFrameLine): LiveTranscriptSegment =>
  ({
    ...line,
    id: String(id),
    text: originalText,
    speaker_key: speakerToneKey ?? line.speaker_key,
  }) as LiveTranscriptSegment;

/** Returns the line that is still being spoken. Some frames contain only the text of this line. */
function interimOf({
  partialSegment,
  interim = '',
  transcriptLanguage: language,
}: TranscriptFrame): LiveTranscriptSegment | undefined {
  if (partialSegment) return readLine(partialSegment);
  if (!interim) return undefined;
  const translations = language ? [{ language, text: interim }] : [];
  return { id: 'desktop-interim', text: interim, translations, partial: true };
}

const summaryOf = ({
  summaryStatus,
  summaryBlocks,
  summaryMarkdown = '',
  summaryMarkdownIdentity,
}: TranscriptFrame): LiveSummaryModel =>
  ({
    ...emptyLiveSummary,
    ...summaryStatus,
    blocks: Array.isArray(summaryBlocks) ? summaryBlocks : [],
    markdown: summaryMarkdown,
    markdown_identity: summaryMarkdownIdentity,
  }) as LiveSummaryModel;

/** The transcript and the summary from a `TranscriptFrame`, as the panes need them. */
export interface FrameContent {
  lines: LiveTranscriptSegment[];
  interim?: LiveTranscriptSegment;
  summary: LiveSummaryModel;
}

export const emptyFrameContent: FrameContent = { lines: [], summary: emptyLiveSummary };

export const readFrameContent = (frame: TranscriptFrame): FrameContent => ({
  lines: frame.lines.map(readLine),
  interim: interimOf(frame),
  summary: summaryOf(frame),
});
