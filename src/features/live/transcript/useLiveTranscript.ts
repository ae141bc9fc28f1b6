import {
  type Ref,
  type RefObject,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { useLiveSpeakerMap } from '#features/summary/liveView/speakerMapContext.ts';
import { flashElement } from '#features/summary/tree/flashElement.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';
import type { ScrollFollow } from '#ui/list/useScrollFollow.ts';
import {
  centredWindowStart,
  liveTranscriptWindow,
  nextWindowStart,
  previousWindowStart,
  readingWindowSize,
} from './transcriptWindow.ts';
import { useNamedLines } from './useNamedLines.ts';

export interface LiveTranscriptHandle {
  /** Scrolls to a line and highlights it. */
  jumpToSegment: (segmentId: string) => void;
}

export interface LiveTranscriptInput {
  /** All finished lines, in order. */
  segments: readonly LiveTranscriptSegment[];
  /** The line that is still being spoken. */
  partialSegment?: LiveTranscriptSegment;
  scrollRef: RefObject<HTMLDivElement | null>;
  follow: ScrollFollow;
  /** The totals of the whole recording, if `segments` has only its newest lines. */
  stats?: { lineCount?: number; speakerCount?: number };
}

/** A line to which the transcript scrolls once the line is rendered. */
interface Target {
  segmentId?: string;
  block: ScrollLogicalPosition;
  flash?: boolean;
}

/** Which lines are rendered. `from` is the index of the first one. */
type View =
  | { kind: 'newest' }
  /** The user has scrolled up from the newest lines. New lines are added, but don't remove those that the user reads. */
  | { kind: 'readingBack'; from: number }
  /** The user has opened earlier lines. New lines aren't added. */
  | { kind: 'earlier'; from: number };

function rangeOf(view: View, count: number) {
  switch (view.kind) {
    case 'newest':
      return liveTranscriptWindow(count);
    case 'readingBack':
      return liveTranscriptWindow(count, undefined, readingWindowSize(count, view.from));
    case 'earlier':
      return liveTranscriptWindow(count, view.from);
  }
}

function useScrollTo(scrollRef: RefObject<HTMLDivElement | null>, target?: Target): void {
  const reached = useRef<Target>(undefined);
  // If the line isn't rendered yet, the next render tries again.
  useLayoutEffect(() => {
    if (!target?.segmentId || target === reached.current) return;
    const line = scrollRef.current?.querySelector<HTMLElement>(
      `[data-segment-id="${CSS.escape(target.segmentId)}"]`,
    );
    if (!line) return;
    reached.current = target;
    const isSmooth = target.flash && !prefersReducedMotion();
    line.scrollIntoView({ block: target.block, behavior: isSmooth ? 'smooth' : 'instant' });
    if (target.flash) flashElement(line);
  });
}

/** Returns the lines of a transcript that are rendered: the newest ones, or those to which the user has moved. */
export function useLiveTranscript(
  { segments, partialSegment, scrollRef, follow, stats }: LiveTranscriptInput,
  handle?: Ref<LiveTranscriptHandle>,
) {
  const speakers = useLiveSpeakerMap();
  const { reader, partial, toneNames, toneRoster } = useNamedLines(
    segments,
    partialSegment,
    speakers,
  );
  const [view, setView] = useState<View>({ kind: 'newest' });
  const [target, setTarget] = useState<Target>();
  useScrollTo(scrollRef, target);
  const showingLiveTail = view.kind !== 'earlier';
  const catchUp = useEffectEvent(() => follow.followLatest());
  useLayoutEffect(() => {
    if (showingLiveTail) catchUp();
  }, [showingLiveTail]);

  const count = segments.length;
  const range = rangeOf(view, count);
  // The user has scrolled away from the newest lines, or back to them.
  if (view.kind === 'newest' && !follow.atBottom)
    setView({ kind: 'readingBack', from: range.start });
  if (view.kind === 'readingBack' && follow.atBottom) setView({ kind: 'newest' });
  const visibleSegments = useMemo(
    () => segments.slice(range.start, range.end).map((line) => reader.read(line).line),
    [segments, range.start, range.end, reader],
  );

  function showFrom(from: number, nextTarget: Target): void {
    follow.stop();
    const isAllShown = liveTranscriptWindow(count).start === 0;
    setView(isAllShown ? { kind: 'newest' } : { kind: 'earlier', from });
    setTarget(nextTarget);
  }

  const atTop = (index: number): Target => ({
    segmentId: segments[index]?.segment_id,
    block: 'start',
  });

  function showPrevious(): void {
    showFrom(previousWindowStart(range.start), atTop(range.start));
  }

  function showLatest(): void {
    if (showingLiveTail) return follow.scrollToBottom();
    setView({ kind: 'newest' });
    setTarget(undefined);
  }

  function showNext(): void {
    const next = nextWindowStart(count, range.start);
    if (next === undefined) showLatest();
    else showFrom(next, atTop(next));
  }

  function jumpToSegment(segmentId: string): void {
    const index = segments.findIndex((line) => line.segment_id === segmentId);
    if (index < 0) return;
    showFrom(centredWindowStart(count, index), { segmentId, block: 'center', flash: true });
  }

  useImperativeHandle(handle, () => ({ jumpToSegment }));

  return {
    correction: speakers,
    hasContent: count > 0 || partialSegment !== undefined,
    range,
    visibleSegments,
    toneNames,
    toneRoster,
    showingLiveTail,
    visiblePartial: partial?.line,
    /** The number of lines that can be shown. The recording may have more. */
    loadedCount: count,
    lineCount: stats?.lineCount ?? count,
    totalSpeakerCount: stats?.speakerCount ?? reader.countSpeakers(segments, partialSegment),
    showPrevious,
    showNext,
    showLatest,
  };
}

export type LiveTranscript = ReturnType<typeof useLiveTranscript>;
