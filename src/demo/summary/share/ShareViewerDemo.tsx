/*
 * Shows the share viewer with sample data and lets the visitor switch between a finished share and
 * a running one. `isLive` selects both the share object and the content of the recording slot,
 * while `count` determines how much text the live share contains. Each click that adds a segment
 * raises `count`, and the next render builds the transcript and the summary from it again. The
 * player is only a picture of its controls, because its callbacks do nothing.
 */
import { useState } from 'react';
import { RecordingPlayerControls } from '#features/moments/playback/RecordingPlayerControls.tsx';
import { ShareMomentViewer } from '#features/sharePage/viewer/ShareMomentViewer.tsx';
import type { ShareTab } from '#features/sharePage/viewer/shareTabs.ts';
import type { SharedMomentView } from '#models/shares/shareMappers.ts';
import type { SummaryDocument } from '#models/summary/records.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { liveShareMarkdown, liveShareTranscript } from './liveShareSample.ts';

interface ShareViewerDemoProps {
  document: SummaryDocument;
  onBack: () => void;
}

/**
 * Both kinds of share use this. `as const` keeps `type` a literal type instead of a plain string.
 */
const moment = { id: 0, type: 'conversation', occurred_at: '2026-10-20T04:00:00Z' } as const;
const common = { channel: 'link', executive_brief: null };
const doNothing = () => {};

const snapshot = (document: SummaryDocument): SharedMomentView => ({
  ...common,
  content_mode: 'snapshot',
  recording_available: true,
  summary_document: document,
  transcript: null,
  moment: {
    ...moment,
    title: '分享纪要观看页',
    sources: [
      {
        type: 'text',
        text: '分享页和下载的 HTML 使用同一个阅读器。\n模板、原文标签和播放器都跟随主题。',
      },
    ],
  },
});

/**
 * The transcript appears at the top level and inside `live`. Both are built from the same `count`,
 * so they have to change together.
 */
const liveShare = (count: number): SharedMomentView => ({
  ...common,
  content_mode: 'follow_recording',
  recording_available: false,
  summary_document: null,
  transcript: liveShareTranscript(count),
  live: {
    state: 'recording',
    transcript: liveShareTranscript(count),
    markdown: liveShareMarkdown(count),
  },
  moment: { ...moment, title: '实时分享观看页', sources: [] },
});

/** Shows a shared summary or a recording that is shared live, as a guest with the link sees them. */
export function ShareViewerDemo({ document, onBack }: ShareViewerDemoProps) {
  const [isLive, setLive] = useState(false);
  // Switching between the two shares doesn't reset this count, so segments that were added are
  // still there on return.
  const [count, setCount] = useState(28);
  const [tab, setTab] = useState<ShareTab>();
  const look = { variant: 'secondary', size: 'sm' } as const;
  return (
    <>
      <div lang="zh-CN" className="flex flex-wrap gap-2 border-b border-line p-3">
        <Button {...look} onClick={onBack}>
          返回纪要样板
        </Button>
        <Button
          {...look}
          onClick={() => {
            // The tab is cleared together with the switch, so that a tab chosen in one share is
            // not carried over to the other.
            setLive(!isLive);
            setTab(undefined);
          }}
        >
          {isLive ? '查看最终分享' : '查看实时分享'}
        </Button>
        {isLive && (
          <Button {...look} onClick={() => setCount(count + 1)}>
            追加发言并更新纪要
          </Button>
        )}
      </div>
      <ShareMomentViewer
        share={isLive ? liveShare(count) : snapshot(document)}
        tab={tab}
        onTabChange={setTab}
        recording={
          isLive ? (
            <Notice>录音中 · 内容实时更新</Notice>
          ) : (
            <div className="vl-card p-3">
              <RecordingPlayerControls
                current={0}
                duration={120}
                playing={false}
                rate={1}
                onToggle={doNothing}
                onSeek={doNothing}
                onCycleRate={doNothing}
              />
            </div>
          )
        }
      />
    </>
  );
}
