import { useMemo, useRef, useState } from 'react';
import type { LiveSummaryModel } from '#models/liveSummary/model.ts';
import { rewriteLiveSummarySpeakers } from '#models/liveSummary/speakers.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { useNow } from '#ui/environment/useNow.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import { liveSummaryPresentation } from './presentation.ts';
import { segmentFinder } from './segmentEvidence.ts';
import { useLiveSpeakerMap } from './speakerMapContext.ts';
import { windowLiveSummaryBlocks, windowLiveSummaryMarkdown } from './window.ts';

/** How often to check whether the summary is late. The service sends no message about this. */
const checkIntervalMs = 5000;

export interface LiveSummaryInput {
  summary: LiveSummaryModel;
  /** Whether the recording is running. */
  live: boolean;
  /** The transcript lines to which the summary can refer. */
  segments: readonly LiveTranscriptSegment[];
}

/** Returns everything that a view needs to show a live summary, with the current names of the speakers. */
export function useLiveSummary({ summary, live, segments }: LiveSummaryInput) {
  const { map, runId } = useLiveSpeakerMap() ?? {};
  const displayed = useMemo(
    () => (map ? rewriteLiveSummarySpeakers(summary, map, runId) : summary),
    [summary, map, runId],
  );
  const isReported = (summary.progress ?? summary.nativeProgress) !== undefined;
  const now = useNow(live && isReported ? checkIntervalMs : undefined);
  const presentation = liveSummaryPresentation(summary, live, now);

  const blocks = useMemo(() => windowLiveSummaryBlocks(displayed.blocks), [displayed.blocks]);
  const { markdown, markdown_identity } = displayed;
  const hasContent = blocks.length > 0 || markdown.trim() !== '';
  const [findSegments] = useState(segmentFinder);
  const evidence = useMemo(() => findSegments(segments), [findSegments, segments]);
  const scrollRef = useRef<HTMLDivElement>(null);
  return {
    displayed,
    presentation,
    /** Set when the summary is late or incomplete, or has failed. */
    attention: presentation.tone !== 'normal',
    blocks,
    // A text with speaker names isn't shortened, because this would change the positions of the names.
    markdown: markdown_identity ? markdown : windowLiveSummaryMarkdown(markdown),
    hasContent,
    evidence,
    scrollRef,
    follow: useScrollFollow(scrollRef, !hasContent),
  };
}

export type ShownLiveSummary = ReturnType<typeof useLiveSummary>;
