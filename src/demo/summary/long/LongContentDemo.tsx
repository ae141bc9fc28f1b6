/*
 * Builds a transcript of a chosen size and derives the summary and the Markdown from it, so the
 * tabs show the same content. `activeId` stands for the played segment and is set by a seek or by
 * `playMiddle`; the follow hook uses it while the transcript tab is open. A jump to a source goes
 * through its own hook, which needs the transcript tab and searches within the `main` element.
 */
import { useMemo, useRef, useState } from 'react';
import { usePlaybackFollow } from '#features/moments/playback/usePlaybackFollow.ts';
import { useSourceJump } from '#features/moments/playback/useSourceJump.ts';
import { TranscriptPanel } from '#features/moments/transcript/TranscriptPanel.tsx';
import { FullContentBody } from '#features/summary/sections/FullContentBody.tsx';
import { Button } from '#ui/base/Button.tsx';
import { LivePerformanceDemo } from './LivePerformanceDemo.tsx';
import {
  longMarkdown,
  longSegmentAt,
  longSegmentId,
  longSummary,
  longTranscript,
} from './longSample.ts';

/**
 * The constant type also supplies the allowed values of the `tab` state.
 */
const tabs = [
  { value: 'transcript', label: '原文' },
  { value: 'summary', label: '纪要' },
  { value: 'markdown', label: 'Markdown' },
  { value: 'live', label: '会中连续更新' },
] as const;

/**
 * The two sizes that the button switches between; the page starts with the larger.
 */
const [many, few] = [10_000, 1000];

/** Shows a recording of several hours, to check that the page stays as fast as with a short recording. */
export function LongContentDemo({ onBack }: { onBack: () => void }) {
  const view = useRef<HTMLElement>(null);
  const [count, setCount] = useState(many);
  const [tab, setTab] = useState<(typeof tabs)[number]['value']>('transcript');
  const [activeId, setActiveId] = useState<string>();
  const [isFollowing, setFollowing] = useState(true);
  // The memo matters here: without it, each change of tab or active segment would build thousands
  // of segments again, and with them the two texts below.
  const transcript = useMemo(() => longTranscript(count), [count]);
  const summary = useMemo(() => longSummary(transcript), [transcript]);
  const markdown = useMemo(() => longMarkdown(transcript), [transcript]);

  const jump = useSourceJump({
    enabled: true,
    ready: true,
    // The target may lie in the hidden transcript, so that tab has to be shown first.
    reveal: () => setTab('transcript'),
    scopeRef: view,
  });
  usePlaybackFollow({
    activeSegmentId: activeId,
    following: isFollowing,
    playing: true,
    enabled: tab === 'transcript',
    scopeRef: view,
    // Turns following off until `playMiddle` turns it on again.
    onStop: () => setFollowing(false),
  });

  // Picks index 5000 of 10000 segments, or 500 of 1000. Following is switched on again first,
  // since an earlier stop would otherwise leave the page where it is.
  function playMiddle(): void {
    setFollowing(true);
    setActiveId(longSegmentId(Math.floor(count / 2)));
    setTab('transcript');
  }
  // Spread before the other props, so a button can still replace the variant.
  const look = { variant: 'secondary', size: 'sm' } as const;
  // The transcript is only hidden on other tabs and so keeps its state, while the other tabs are
  // mounted when chosen. The live demo has the count as its key, so a new size starts the
  // simulation from zero.
  return (
    <main
      ref={view}
      className="mx-auto grid max-w-5xl grid-cols-1 gap-6 px-(--vl-ui2-gutter) py-6 sm:px-(--vl-ui2-page)"
    >
      <header
        lang="zh-CN"
        className="sticky top-0 z-10 grid gap-2 border-b border-line bg-bg py-3 text-xs text-muted"
      >
        <h1 className="sr-only">长内容</h1>
        <div className="flex flex-wrap gap-2">
          <Button {...look} variant="ghost" onClick={onBack}>
            返回组件总览
          </Button>
          <Button
            {...look}
            onClick={() => {
              setCount(count === many ? few : many);
              // The old id may not exist in the new size: segment 5000 is absent from a list of
              // 1000.
              setActiveId(undefined);
            }}
          >
            {`${count} 段 · 切换规模`}
          </Button>
          {tabs.map(({ value, label }) => (
            <Button
              {...look}
              key={value}
              variant={value === tab ? 'primary' : 'secondary'}
              aria-pressed={value === tab}
              onClick={() => setTab(value)}
            >
              {label}
            </Button>
          ))}
          <Button
            {...look}
            onClick={() => jump?.([{ kind: 'segment', segment_id: longSegmentId(count - 1) }])}
          >
            引用末段
          </Button>
          <Button {...look} onClick={playMiddle}>
            播放中间段
          </Button>
        </div>
        <p>长列表演示：引用末段、播放定位；不保存数据。</p>
      </header>
      <div hidden={tab !== 'transcript'}>
        <TranscriptPanel
          documentLayout
          editable={transcript}
          activeSegmentId={activeId}
          onSeekRecording={(time) => setActiveId(longSegmentAt(time))}
        />
      </div>
      {tab === 'summary' && <FullContentBody section={summary} />}
      {tab === 'markdown' && <TranscriptPanel markdown transcript={markdown} />}
      {tab === 'live' && <LivePerformanceDemo key={count} count={count} />}
    </main>
  );
}
