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
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { flashElement } from '#features/summary/tree/flashElement.ts';
import { useTranslation } from '#i18n/texts.ts';
import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';
import type { ScrollFollow } from '#ui/list/useScrollFollow.ts';
import { useLiveSpeakerMap } from '#features/summary/liveView/speakerMapContext.ts';
import { lineReader } from './shownLines.ts';
import {
  centredWindowStart,
  liveTranscriptWindow,
  nextWindowStart,
  previousWindowStart,
  readingWindowSize,
} from './transcriptWindow.ts';

export interface LiveTranscriptHandle {
  /** Shows a line wherever it is, and makes it flash. */
  jumpToSegment: (segmentId: string) => void;
}

export interface LiveTranscriptInput {
  /** Every finished line, in order. */
  segments: readonly LiveTranscriptSegment[];
  /** The line that is still spoken. */
  partialSegment?: LiveTranscriptSegment;
  scrollRef: RefObject<HTMLDivElement | null>;
  follow: ScrollFollow;
  /** The whole numbers, where only the newest lines are there. */
  stats?: { lineCount?: number; speakerCount?: number };
}

/** A line to scroll to as soon as it is drawn. */
interface Target {
  segmentId?: string;
  block: ScrollLogicalPosition;
  flash?: boolean;
}

interface Position {
  /** Absent while the newest lines are shown. */
  start?: number;
  target?: Target;
}

function useScrollTo(scrollRef: RefObject<HTMLDivElement | null>, target?: Target): void {
  const reached = useRef<Target>(undefined);
  // A line that is not drawn yet is looked for again after the next change.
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

/** What a live transcript shows of a recording of any length: the newest lines, or those the user went to. */
export function useLiveTranscript(
  { segments, partialSegment, scrollRef, follow, stats }: LiveTranscriptInput,
  handle?: Ref<LiveTranscriptHandle>,
) {
  const { t } = useTranslation();
  const speakers = useLiveSpeakerMap();
  const { map, runId } = speakers ?? {};
  const [{ start, target }, setPosition] = useState<Position>({});
  /** The first line there was when the user turned away from the newest ones. */
  const [readingFrom, setReadingFrom] = useState<number>();
  useScrollTo(scrollRef, target);
  const showingLiveTail = start === undefined;
  const catchUp = useEffectEvent(() => follow.followLatest());
  useLayoutEffect(() => {
    if (showingLiveTail) catchUp();
  }, [showingLiveTail]);

  // Unnamed speakers are called differently in each language.
  // oxlint-disable-next-line react/exhaustive-deps
  const reader = useMemo(() => lineReader(map, runId), [map, runId, t]);
  const toneNames = useMemo(() => reader.toneNames(segments), [segments, reader]);
  const partial = partialSegment && reader.read(partialSegment);
  const partialTone = partial?.toneName ?? '';
  const toneRoster = useMemo(() => [...toneNames, partialTone], [toneNames, partialTone]);

  const count = segments.length;
  const size = readingFrom === undefined ? undefined : readingWindowSize(count, readingFrom);
  const range = liveTranscriptWindow(count, start, size);
  // New lines must not push out those that are being read.
  const isReadingBack = showingLiveTail && !follow.atBottom;
  if (isReadingBack !== (readingFrom !== undefined))
    setReadingFrom(isReadingBack ? range.start : undefined);
  const visibleSegments = useMemo(
    () => segments.slice(range.start, range.end).map((line) => reader.read(line).line),
    [segments, range.start, range.end, reader],
  );

  function showFrom(first: number, target: Target): void {
    follow.stop();
    const isAllShown = liveTranscriptWindow(count).start === 0;
    setPosition({ start: isAllShown ? undefined : first, target });
  }

  const atTop = (index: number): Target => ({
    segmentId: segments[index]?.segment_id,
    block: 'start',
  });

  function showPrevious(): void {
    showFrom(previousWindowStart(range.start), atTop(range.start));
  }

  function showLatest(): void {
    if (showingLiveTail) follow.scrollToBottom();
    else setPosition({});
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
    /** Those that can be shown; there may be more. */
    loadedCount: count,
    lineCount: stats?.lineCount ?? count,
    totalSpeakerCount: stats?.speakerCount ?? reader.countSpeakers(segments, partialSegment),
    showPrevious,
    showNext,
    showLatest,
  };
}

export type LiveTranscript = ReturnType<typeof useLiveTranscript>;
