import { useMemo, useRef, useState } from 'react';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { useNow } from '#ui/environment/useNow.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import { useLiveSpeakerMap } from './speakerMapContext.ts';
import type { LiveSummaryModel } from '#models/liveSummary/model.ts';
import { liveSummaryPresentation } from './presentation.ts';
import { segmentFinder } from './segmentEvidence.ts';
import { rewriteLiveSummarySpeakers } from '#models/liveSummary/speakers.ts';
import { windowLiveSummaryBlocks, windowLiveSummaryMarkdown } from './window.ts';

/** A summary that falls behind tells so by silence, so somebody has to look at the clock. */
const lookEveryMs = 5000;

export interface LiveSummaryInput {
  summary: LiveSummaryModel;
  /** The recording runs. */
  live: boolean;
  /** The lines that the summary can refer to. */
  segments: readonly LiveTranscriptSegment[];
}

/** What is shown of a live summary, under the names that the speakers have now. */
export function useLiveSummary({ summary, live, segments }: LiveSummaryInput) {
  const { map, runId } = useLiveSpeakerMap() ?? {};
  const displayed = useMemo(
    () => (map ? rewriteLiveSummarySpeakers(summary, map, runId) : summary),
    [summary, map, runId],
  );
  const isReported = (summary.progress ?? summary.nativeProgress) !== undefined;
  const now = useNow(live && isReported ? lookEveryMs : undefined);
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
    /** Something about the summary is not as it should be. */
    attention: presentation.tone !== 'normal',
    blocks,
    // The places of the names would no longer fit a text that was cut.
    markdown: markdown_identity ? markdown : windowLiveSummaryMarkdown(markdown),
    hasContent,
    evidence,
    scrollRef,
    follow: useScrollFollow(scrollRef, !hasContent),
  };
}

export type ShownLiveSummary = ReturnType<typeof useLiveSummary>;
