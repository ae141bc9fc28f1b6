/*
 * Shows the transcript and the summary of a remote recording with a movable divider between them,
 * and on request the summary alone in a frame over the page. `useRemoteLiveSession` supplies the
 * live state, the status and the actions to retry and leave, while the view adds only the focus
 * state and the refs of the transcript. A jump from the summary goes through this view to the
 * handle of the transcript pane. The focused summary is a second pane fed by the same state, so
 * the split stays mounted beneath it.
 */
import { type ReactNode, useCallback, useRef, useState } from 'react';
import { LiveSummaryPane } from '#features/summary/liveView/LiveSummaryPane.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { RadioIcon, RotateCwIcon } from '#ui/icons/icons.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import { BackButton } from '#ui/page/BackButton.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { LiveColumns } from '../panes/LiveColumns.tsx';
import { LiveFocusFrame } from '../panes/LiveFocusFrame.tsx';
import { useLiveSplit } from '../panes/useLiveSplit.ts';
import { usePaneLabels } from '../panes/usePaneLabels.ts';
import { LiveSpeakerCorrectionProvider } from '../speakers/LiveSpeakerCorrectionProvider.tsx';
import { LiveTranscriptPane } from '../transcript/LiveTranscriptPane.tsx';
import type { LiveTranscriptHandle } from '../transcript/useLiveTranscript.ts';
import { remoteStatusLabels, remoteTitle } from './remoteStatus.ts';
import { RemoteSummary } from './RemoteSummary.tsx';
import { type RemoteLiveSession, useRemoteLiveSession } from './useRemoteLiveSession.ts';

interface LiveSessionSplitProps {
  first: ReactNode;
  second: ReactNode;
  /** The accessible name of the divider. */
  label: string;
}

/** Shows two panes of equal size, until the user moves the divider. */
const LiveSessionSplit = (panes: LiveSessionSplitProps) => (
  <LiveColumns {...panes} split={useLiveSplit()} />
);

/**
 * The view of a recording that runs on another device of the user. The recording can be followed, but not controlled.
 */
export default function RemoteLiveSessionView(remote: RemoteLiveSession) {
  const { t } = useTranslation();
  const labels = usePaneLabels();
  const { session } = remote;
  // A failure doesn't replace the panes. It adds the notice and the retry button, and the panes go
  // on showing `live`.
  const { live, failed, status, retry, leave } = useRemoteLiveSession(remote);
  const { segments, partial, summary } = live;
  // `LiveFocusFrame` is mounted only while this is true, so setting it to false is what closes the
  // frame.
  const [isSummaryFocused, setSummaryFocused] = useState(false);
  const transcript = useRef<LiveTranscriptHandle>(null);
  const scrollRef = useRef<HTMLDivElement>(null);
  // The second argument is true while the transcript has nothing to show, neither a segment nor
  // partial text.
  const scrollFollow = useScrollFollow(scrollRef, segments.length === 0 && !partial);

  // Must keep its identity, because `RemoteSummary` is memoized and a new function would make it
  // render with each partial text. The handle is read when the jump happens, and without a mounted
  // transcript the call does nothing.
  const jumpToSegment = useCallback((id: string) => transcript.current?.jumpToSegment(id), []);
  // Stable for the same reason. The `onClose` of the frame can be created on each render, as
  // `LiveFocusFrame` isn't memoized.
  const focusSummary = useCallback(() => setSummaryFocused(true), []);

  // With any other status, the icon loses its colour and all panes get `live` as false.
  const isLive = status === 'recording';
  // The general title is used only for null or undefined. An empty string would be kept.
  const title = remoteTitle(session) ?? t('record.remoteSessionTitle');
  // Used twice, because the focus frame covers the notice on the page. Without a failure this is a
  // falsy value and not an element.
  const disconnected = failed && <ErrorNotice message={t('record.remoteDisconnected')} />;

  return (
    <LiveSpeakerCorrectionProvider momentId={session.moment.id} runId={session.summary_run.run_id}>
      <div className="mx-auto flex h-full min-h-0 w-full max-w-7xl flex-1 flex-col gap-3 p-3 pb-[max(0.75rem,env(safe-area-inset-bottom))] md:p-6">
        <header className="flex items-center gap-3">
          <BackButton label={t('record.returnToRecording')} onClick={leave} />
          <div className="min-w-0 flex-1">
            <output className="flex items-center gap-1.5 text-xs text-muted">
              <RadioIcon size={14} className={isLive ? 'text-danger' : undefined} />
              {t(remoteStatusLabels[status])}
            </output>
            <h1 className="truncate text-lg font-semibold">{title}</h1>
          </div>
          {failed && (
            <IconButton aria-label={t('common.retry')} onClick={() => void retry()}>
              <RotateCwIcon size={18} />
            </IconButton>
          )}
        </header>
        {disconnected}
        <div className="vl-card min-h-0 flex-1">
          <LiveSessionSplit
            label={labels.both}
            first={
              <LiveTranscriptPane
                ref={transcript}
                segments={segments}
                partialSegment={partial}
                live={isLive}
                scrollRef={scrollRef}
                follow={scrollFollow}
                className="border-0 [&>header]:border-0"
              />
            }
            second={
              <RemoteSummary
                summary={summary}
                segments={segments}
                live={isLive}
                onJumpToSegment={jumpToSegment}
                onFocus={focusSummary}
              />
            }
          />
        </div>
      </div>
      {isSummaryFocused && (
        <LiveFocusFrame
          head={
            <>
              <p className="truncate text-lg font-semibold">{title}</p>
              {disconnected}
            </>
          }
          onClose={() => setSummaryFocused(false)}
        >
          <div className="vl-card h-full">
            <LiveSummaryPane summary={summary} segments={segments} live={isLive} surface={false} />
          </div>
        </LiveFocusFrame>
      )}
    </LiveSpeakerCorrectionProvider>
  );
}
