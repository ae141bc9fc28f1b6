import type { TranscriptFrame, TranscriptFrameLine } from '#hosts/desktop/transcriptFrame.ts';
import type { LiveTranscriptSegment } from '#features/realtime/events/liveTranscriptSegment.ts';
import { emptyLiveSummary, type LiveSummaryModel } from '../summary/model.ts';

/** Frames carry a translated line as it is read; the panes want the words themselves, and find the translation. */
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

export const frameLines = (frame?: TranscriptFrame): LiveTranscriptSegment[] =>
  (frame?.lines ?? []).map(readLine);

/** The line that is still spoken. Some frames bring no more of it than its text. */
export function frameInterim({
  partialSegment,
  interim = '',
  transcriptLanguage: language,
}: Partial<TranscriptFrame> = {}): LiveTranscriptSegment | undefined {
  if (partialSegment) return readLine(partialSegment);
  if (!interim) return undefined;
  const translations = language ? [{ language, text: interim }] : [];
  return { id: 'desktop-interim', text: interim, translations, partial: true };
}

export const frameSummary = ({
  summaryStatus,
  summaryBlocks,
  summaryMarkdown = '',
  summaryMarkdownIdentity,
}: Partial<TranscriptFrame> = {}): LiveSummaryModel =>
  ({
    ...emptyLiveSummary,
    ...summaryStatus,
    blocks: Array.isArray(summaryBlocks) ? summaryBlocks : [],
    markdown: summaryMarkdown,
    markdown_identity: summaryMarkdownIdentity,
  }) as LiveSummaryModel;
