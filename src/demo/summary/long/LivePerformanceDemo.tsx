/*
 * Drives the live view with a timer instead of a recording. Each tick changes the partial text and
 * the level bars, and every twentieth tick also adds a finished segment, from which the summary is
 * built again. The segments go to both panes, which are placed side by side on a wide screen and
 * in tabs otherwise. Only the tick count and the running flag move the simulation, so pausing
 * keeps what has been reached.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { LiveColumns } from '#features/live/panes/LiveColumns.tsx';
import type { LiveTab } from '#features/live/panes/liveTab.ts';
import { LiveTabbedPanes } from '#features/live/panes/LiveTabbedPanes.tsx';
import { useLiveSplit } from '#features/live/panes/useLiveSplit.ts';
import { useTranscriptJump } from '#features/live/session/useTranscriptJump.ts';
import { LiveTranscriptPane } from '#features/live/transcript/LiveTranscriptPane.tsx';
import { RecordingLevelMeter } from '#features/microphone/levels/RecordingLevelMeter.tsx';
import { LiveSummaryColumn } from '#features/summary/liveView/LiveSummaryColumn.tsx';
import {
  emptyLiveSummary,
  type LiveSummaryBlock,
  type LiveSummaryModel,
} from '#models/liveSummary/model.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { Button } from '#ui/base/Button.tsx';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import { liveSegment } from './longSample.ts';

const tickLength = 100;
/**
 * At 100 ms a tick, a new line comes every 2 seconds.
 */
const ticksPerLine = 20;
/**
 * Limits the points in the summary, so its size stays bounded however long the transcript grows.
 */
const mostPoints = 120;
const bars = 7;
const labels = { transcript: '实时转写', summary: '会中纪要' };

const heading = (
  block_id: string,
  block_type: LiveSummaryBlock['block_type'],
  markdown: string,
) => ({
  block_id,
  block_type,
  markdown,
  segment_ids: [],
});

/**
 * The negative slice takes the newest segments: of 10000 it keeps the last 120, and of 50 it keeps
 * all. Each point uses the id of its segment both as block id and as evidence, so a point leads
 * back to its own line.
 */
const summaryOf = (segments: readonly LiveTranscriptSegment[]): LiveSummaryModel => ({
  ...emptyLiveSummary,
  blocks: [
    heading('title', 'title', '长会话性能演示'),
    heading('heading', 'section_heading', '讨论记录'),
    ...segments.slice(-mostPoints).map(({ id, text }) => ({
      block_id: id,
      block_type: 'point' as const,
      markdown: text,
      segment_ids: [id],
    })),
  ],
});

/** Simulates a long recording, to check the speed of the live view. The microphone is not used. */
export function LivePerformanceDemo({ count }: { count: number }) {
  const [ticks, setTicks] = useState(0);
  const [isRunning, setRunning] = useState(true);
  const [tab, setTab] = useState<LiveTab>('transcript');
  // The updater form reads the latest count, so the effect needs only `isRunning` and the timer
  // isn't set again at each tick. The cleanup stops it on pause and on unmount.
  useEffect(() => {
    if (!isRunning) return undefined;
    const timer = setInterval(() => setTicks((before) => before + 1), tickLength);
    return () => clearInterval(timer);
  }, [isRunning]);

  // Built once for each `count`; later lines are added without making these again.
  const first = useMemo(
    () => Array.from({ length: count }, (_, index) => liveSegment(index)),
    [count],
  );
  // Tick 45 gives 2 added lines, and the third comes at tick 60.
  const added = Math.floor(ticks / ticksPerLine);
  // Depends on `added` and not on `ticks`, so the array stays the same object between two new
  // lines and the summary isn't rebuilt. The added indexes go on from `count`: with 1000 first
  // lines, the next has index 1000.
  const segments = useMemo(
    () => [...first, ...Array.from({ length: added }, (_, index) => liveSegment(count + index))],
    [first, added, count],
  );
  const summary = useMemo(() => summaryOf(segments), [segments]);

  const isWide = useMediaQuery('(min-width: 1024px)');
  const split = useLiveSplit(0.5);
  const scrollRef = useRef<HTMLDivElement>(null);
  const follow = useScrollFollow(scrollRef, false);
  // In the tabbed layout the transcript may not be the chosen tab, so a jump selects it. The
  // callback is memoized to keep the same function between renders.
  const [transcript, jump] = useTranscriptJump(useCallback(() => setTab('transcript'), []));
  // Both panes are described once and then placed in whichever layout fits. The partial segment is
  // kept apart from `segments`, so its text can change at each tick without a new array.
  const panes = {
    transcript: (
      <LiveTranscriptPane
        ref={transcript}
        title={labels.transcript}
        live={isRunning}
        segments={segments}
        partialSegment={{
          id: 'partial',
          speaker: '主讲人 1',
          text: `正在转写 ${ticks}`,
          translations: [],
          partial: true,
        }}
        scrollRef={scrollRef}
        follow={follow}
        footer={!isRunning && '模拟已暂停'}
      />
    ),
    summary: (
      <LiveSummaryColumn
        title={labels.summary}
        live={isRunning}
        summary={summary}
        segments={segments}
        onJumpToSegment={jump}
      />
    ),
  };
  // The sine gives values from -1 to 1, which adding 1 and halving brings into 0 to 1. At tick 0
  // the first bar stands at 0.5; each next bar is one step ahead, so the pattern moves along the
  // bars.
  return (
    <section lang="zh-CN" aria-label="会中演示" className="grid grid-cols-1 gap-4">
      <div className="flex flex-wrap items-center gap-4">
        <Button variant="secondary" size="sm" onClick={() => setRunning(!isRunning)}>
          {isRunning ? '暂停模拟' : '继续模拟'}
        </Button>
        <RecordingLevelMeter
          compact
          bars={bars}
          paused={!isRunning}
          levels={Array.from({ length: bars }, (_, bar) => (Math.sin(ticks + bar) + 1) / 2)}
        />
        <span className="text-sm text-muted tabular-nums">
          {`模拟更新 ${ticks} 次；不采集麦克风`}
        </span>
      </div>
      <div className="h-[600px]">
        {isWide ? (
          <LiveColumns
            first={panes.transcript}
            second={panes.summary}
            split={split}
            label={`${labels.transcript} / ${labels.summary}`}
          />
        ) : (
          <LiveTabbedPanes
            {...panes}
            tab={tab}
            onTabChange={setTab}
            transcriptLabel={labels.transcript}
            summaryLabel={labels.summary}
          />
        )}
      </div>
    </section>
  );
}
