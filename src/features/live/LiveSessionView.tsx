/*
 * Shows the running recording with its controls, errors, transcript and summary. The recording
 * itself is read from the recorder store, while the selected tab, the focused summary and the
 * share sheet are state of the view. Width decides the layout: a header with tabs and a dock at
 * the bottom on phones, a toolbar with a row of tabs on tablets, and two columns without tabs from
 * 64rem. A conference has its own workspace instead of tabs and columns, and adds a banner and the
 * publisher panel.
 */
import { useCallback, useState } from 'react';
import { buildConfig } from '#base/buildConfig.ts';
import { useRecordingProject } from '#features/projects/useRecordingProject.ts';
import { useRecordingProjectLabel } from '#features/projects/useRecordingProjectLabel.ts';
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { recordingStatus } from '#features/recorderState/recordingStatus.ts';
import { MiniProgramRecordingNotice } from '#features/recording/guide/MiniProgramRecordingNotice.tsx';
import { ShareSheet } from '#features/sharing/sheet/ShareSheet.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { useNativeBackAction } from '#routing/nativeBack.ts';
import { Button } from '#ui/base/Button.tsx';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { useHorizontalSwipe } from '#ui/geometry/useHorizontalSwipe.ts';
import { ChevronDownIcon, FolderIcon } from '#ui/icons/icons.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { ConferencePublisherPanel } from './conference/ConferencePublisherPanel.tsx';
import { LiveColumns } from './panes/LiveColumns.tsx';
import type { LiveTab } from './panes/liveTab.ts';
import { PaneTabs, TabPanels } from './panes/PaneTabs.tsx';
import { useLiveSplit } from './panes/useLiveSplit.ts';
import { usePaneLabels } from './panes/usePaneLabels.ts';
import { ConferencePublishingBanner } from './session/ConferencePublishingBanner.tsx';
import { LiveFocusOverlay } from './session/LiveFocusOverlay.tsx';
import { LiveRecordingBar } from './session/LiveRecordingBar.tsx';
import { LiveSessionMoreMenu } from './session/LiveSessionMoreMenu.tsx';
import { RecorderSummary } from './session/RecorderSummary.tsx';
import { RecorderTranscript } from './session/RecorderTranscript.tsx';
import { RecorderWorkspace } from './session/RecorderWorkspace.tsx';
import { useTranscriptJump } from './session/useTranscriptJump.ts';
import { LiveSpeakerCorrectionProvider } from './speakers/LiveSpeakerCorrectionProvider.tsx';

/**
 * Draws nothing if the recording has no project.
 */
function ProjectChip() {
  const project = useRecordingProject();
  const labelOf = useRecordingProjectLabel();
  return (
    project && (
      <p className="flex items-center gap-1.5 self-start rounded-full bg-surface px-3 py-1 text-xs text-muted">
        <FolderIcon size={13} />
        {labelOf(project)}
      </p>
    )
  );
}

function MinimizeButton() {
  const { t } = useTranslation();
  // Read without subscribing, because only the action is needed and the button need not be drawn
  // again whenever the recorder changes.
  const { minimize } = useRecorderStore.getState();
  return (
    <Button variant="ghost" size="icon-sm" aria-label={t('record.minimizeLive')} onClick={minimize}>
      <ChevronDownIcon size={18} />
    </Button>
  );
}

/** Shows the error of the recorder, or why live transcription is missing. */
function RecorderError() {
  const { t } = useTranslation();
  const error = useRecorderStore((recorder) => {
    // An error with the same text as the label of the current status would be said twice, so it is
    // dropped and `liveError` may take its place. Any other error goes before `liveError`. The
    // comparison works on translated text, so both sides must be in the same language.
    const isSaid = recorder.error === t(recordingStatus(recorder).labelKey);
    return (isSaid ? undefined : recorder.error) ?? recorder.liveError;
  });
  return error && <ErrorNotice message={error} />;
}

/** The view of the recording that runs on this device. */
export default function LiveSessionView() {
  const { t } = useTranslation();
  const labels = usePaneLabels();
  const momentId = useRecorderStore((recorder) => recorder.activeMomentId);
  const runId = useRecorderStore((recorder) => recorder.activeSummaryRunId);
  const conference = useRecorderStore((recorder) => recorder.conferenceTarget);
  // A conference can't be shared from here, even while it is being recorded.
  const canShare = useRecorderStore(
    (recorder) => isRecording(recorder) && !recorder.conferenceTarget,
  );
  const isDesktop = useTabletOrWider();
  // With the usual font size, 64rem is 1024 pixels. A tablet below that gets the toolbar but still
  // needs tabs.
  const hasColumns = useMediaQuery('(min-width: 64rem)');
  const [tab, setTab] = useState<LiveTab>('transcript');
  const [isSummaryFocused, setSummaryFocused] = useState(false);
  const [isSharing, setSharing] = useState(false);
  const split = useLiveSplit();
  // With tabs, the transcript may be hidden when the reader jumps to a line from the summary, so
  // the jump gets a way to select its tab. `useCallback` keeps that function the same between
  // renders.
  const [transcript, jumpToSegment] = useTranscriptJump(
    useCallback(() => setTab('transcript'), []),
  );
  // Swiping only makes sense where there are tabs, so it is off with columns and in a conference.
  // The summary is the second tab, hence forward.
  const bindSwipes = useHorizontalSwipe(!hasColumns && !conference, (direction) =>
    setTab(direction === 'forward' ? 'summary' : 'transcript'),
  );
  // A phone's back key minimizes the view.
  useNativeBackAction(!isDesktop || buildConfig.target === 'shell', () =>
    useRecorderStore.getState().minimize(),
  );

  const focusSummary = () => setSummaryFocused(true);
  // Without a moment there is nothing to share, and the share sheet below isn't drawn either. The
  // menu then gets no share action.
  const menu = (
    <LiveSessionMoreMenu
      onShare={momentId !== undefined && canShare ? () => setSharing(true) : undefined}
      onFocusSummary={focusSummary}
    />
  );
  // Goes into the header on a phone and into a row of its own on a tablet.
  const tabs = <PaneTabs tab={tab} onTabChange={setTab} labels={labels} />;

  // Each layout attaches the same `transcript` ref, so `jumpToSegment` works in all of them.
  function panes() {
    if (conference) {
      return (
        <RecorderWorkspace
          ref={transcript}
          onJumpToSegment={jumpToSegment}
          onFocusSummary={focusSummary}
        />
      );
    }
    // Crossing 64rem swaps the component around the panes, so React mounts both anew. The tab and
    // the split are kept in the view and outlast this.
    const first = <RecorderTranscript ref={transcript} />;
    const second = <RecorderSummary onJumpToSegment={jumpToSegment} />;
    return hasColumns ? (
      <LiveColumns first={first} second={second} label={labels.both} split={split} />
    ) : (
      <TabPanels tab={tab} panels={{ transcript: first, summary: second }} />
    );
  }

  // The focus overlay lies outside the column but inside the provider, so it shares the speaker
  // corrections with the panes.
  return (
    <LiveSpeakerCorrectionProvider momentId={momentId} runId={runId}>
      <div className="mx-auto flex h-full min-h-0 w-full max-w-7xl flex-1 flex-col gap-3 p-3 pb-[max(0.75rem,env(safe-area-inset-bottom))] md:p-6">
        {!conference && <h1 className="sr-only">{t('record.dockRecording')}</h1>}
        {isDesktop ? (
          <LiveRecordingBar variant="toolbar" trailing={menu} />
        ) : (
          <header className="flex items-center gap-2">
            <MinimizeButton />
            {conference ? (
              <h1 className="min-w-0 flex-1 truncate font-semibold">{conference.session_title}</h1>
            ) : (
              tabs
            )}
            {menu}
          </header>
        )}
        <MiniProgramRecordingNotice />
        <ProjectChip />
        {isDesktop && !hasColumns && !conference && <div className="flex">{tabs}</div>}
        {conference && (
          <>
            <ConferencePublishingBanner target={conference} />
            <ConferencePublisherPanel target={conference} />
          </>
        )}
        <RecorderError />
        <div ref={bindSwipes} className="flex min-h-0 flex-1 flex-col">
          {panes()}
        </div>
        {!isDesktop && (
          <footer>
            <LiveRecordingBar variant="dock" />
          </footer>
        )}
      </div>
      {isSummaryFocused && <LiveFocusOverlay onClose={() => setSummaryFocused(false)} />}
      {momentId !== undefined && (
        <ShareSheet
          open={isSharing}
          onClose={() => setSharing(false)}
          momentId={momentId}
          title=""
          hasRecording={false}
          contentMode="follow_recording"
        />
      )}
    </LiveSpeakerCorrectionProvider>
  );
}
