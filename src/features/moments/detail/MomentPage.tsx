/*
 * Renders the page of one moment, from loading to the finished tabs. MomentPage mounts a fresh
 * OpenedMoment per moment id, which builds one workspace object and passes it down as a prop.
 * MomentView picks between the framed page, a not-found message and a load error with a retry.
 * FramedView mounts the frame and the player before the detail has arrived; tabs, actions,
 * attachments, status and dialogs stay empty until `detail` is set, because their components rely
 * on it.
 */
import { type ReactNode, useMemo } from 'react';
import { Link, useNavigate } from 'react-router';
import { isId } from '#base/isId.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { SummarySkeleton } from '#features/summary/SummarySkeleton.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isShutOut } from '#transport/failures/errors.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { PersonToneProvider } from '#ui/environment/PersonToneProvider.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { useFrameContext } from '#ui/page/frameContext.ts';
import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { useMomentActivity } from '../activity/useMomentActivity.ts';
import { useRecordedHere } from '../display/useRecordedHere.ts';
import { hasWarning, MomentWarningCode } from '../display/warnings.ts';
import { useMomentStore } from '../momentStore.ts';
import { RecordingPlayer } from '../playback/RecordingPlayer.tsx';
import { GeneratingStatus } from '../processing/GeneratingStatus.tsx';
import { MomentAttachments } from './attachments/MomentAttachments.tsx';
import { DetailDialogs } from './DetailDialogs.tsx';
import { DetailFrame } from './DetailFrame.tsx';
import { DetailTabPanels } from './DetailTabPanels.tsx';
import { DetailActionsBar } from './header/DetailActionsBar.tsx';
import type { MomentPageProps } from './momentPageProps.ts';
import { momentLiveSummaryPreview, recordedSummaryForMoment } from './rules/liveSummary.ts';
import { pendingMeetingForMoment } from './rules/pendingMeeting.ts';
import { peopleOf } from './speakers/peopleOf.ts';
import { LiveSummaryNotice } from './summary/LiveSummaryNotice.tsx';
import { PastLiveSummary } from './summary/PastLiveSummary.tsx';
import { type MomentWorkspace, useMomentWorkspace } from './useMomentWorkspace.ts';

interface ViewProps {
  workspace: MomentWorkspace;
}

/**
 * Both variants link to the same timeline route. Only the label differs: an embedded detail is
 * closed, while a full page goes back.
 */
function BackToTimelineButton({ variant }: Pick<MomentWorkspace, 'variant'>) {
  const { t } = useTranslation();
  return (
    <Button variant="secondary" asChild>
      <Link to={appRoutes.timeline}>
        {t(variant === 'embedded' ? 'detail.closeDetail' : 'detail.backToTimeline')}
      </Link>
    </Button>
  );
}

/**
 * The minimum height keeps room around the message where the parent has no height that `h-full`
 * could fill.
 */
const Centered = ({ children }: { children: ReactNode }) => (
  <div className="grid h-full min-h-80 flex-1 place-content-center justify-items-center gap-4 p-6">
    {children}
  </div>
);

/**
 * Can be mounted before the detail has loaded: the id is already known, and `recording` is simply
 * undefined until then. The position, the ref and both callbacks come from `workspace.playback`,
 * so the player reports its time and playing state to the workspace instead of keeping them to
 * itself.
 */
function Player({ workspace }: ViewProps) {
  const { momentId, detail, playback } = workspace;
  const { recordingPosition, recordingPlayerRef } = playback;
  return (
    <RecordingPlayer
      ref={recordingPlayerRef}
      toolbar
      momentId={momentId}
      recording={detail?.recording}
      initialPositionMs={recordingPosition.ms}
      positionRequestId={recordingPosition.requestId}
      onTimeChange={playback.setPlaybackMs}
      onPlayingChange={playback.setRecordingPlaying}
    />
  );
}

/** Shown in place of the tabs while the moment is loading. */
function LoadingPanel({ workspace }: ViewProps) {
  // Selects by moment id, so that a summary recorded for another moment doesn't appear here.
  const preview = useRecorderStore((recorder) =>
    recordedSummaryForMoment(recorder, workspace.momentId),
  );
  // Derived outside the selector, so that a new object made here can't count as a change of the
  // store. Without a summary, the skeleton takes its place.
  const summary = momentLiveSummaryPreview(preview);
  return (
    <>
      {workspace.recordingInProgress && <LiveSummaryNotice />}
      {summary ? <PastLiveSummary summary={summary} /> : <SummarySkeleton />}
    </>
  );
}

/** Shows the progress of the processing, or afterwards that a part of the recording is still on another device. */
function ActivityStatus({ workspace }: ViewProps) {
  const { t } = useTranslation();
  const { momentId, moment, detail, processing, recordingInProgress } = workspace;
  // The assertion holds because FramedView renders this component only when the detail is there.
  // The hooks have to stay above the early returns, since React needs them in the same order on
  // each render.
  const activity = useMomentActivity(moment!);
  const progress = useMomentStore(({ summaryJobs }) => summaryJobs[momentId]);
  const isRecordedHere = useRecordedHere(momentId);
  if (processing) {
    // While the recording is still running, not even the generating status is shown.
    if (recordingInProgress) return null;
    return <GeneratingStatus momentId={momentId} activity={activity} progress={progress} />;
  }
  // Reached only when nothing is being processed, so the hint about a missing part never competes
  // with the progress.
  const isIncomplete = hasWarning(detail!.warnings, MomentWarningCode.RECORDING_INCOMPLETE);
  // The hint is about waiting for an upload from elsewhere, so it would mislead on the device that
  // made the recording.
  if (!isIncomplete || isRecordedHere) return null;
  return (
    <output className="text-sm text-muted">{t('detail.waitingForRecordingUploadHint')}</output>
  );
}

/** Shows the title and the player at once, and everything else when the moment has loaded. */
function FramedView({ workspace }: ViewProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const { inWorkspace } = useFrameContext();
  const { moment, detail, tab, assistant } = workspace;
  const { isTextNote } = workspace.offers;
  // Memoized so that the provider gets the same array until `detail` changes. While loading, the
  // list is empty.
  const people = useMemo(() => (detail ? peopleOf(detail) : []), [detail]);
  // Passed to the frame only if the detail is loaded, the page is in the workspace and there is an
  // agent. That is why `moment!` can be used here.
  const discuss = () => {
    // `||` rather than `??`, so that an empty display title also falls back to the title of the
    // moment.
    const title = workspace.title.displayTitle || moment!.title;
    void navigate(pendingMeetingForMoment(moment!.id, title));
  };
  return (
    <PersonToneProvider names={people}>
      <DetailFrame
        workspace={workspace}
        playback={<Player workspace={workspace} />}
        tabs={
          detail && (
            <SegmentedTabs
              label={t('topbar.detail')}
              sizing="content"
              value={tab}
              onChange={workspace.pressTab}
              tabs={[
                { value: 'summary', label: t('detail.summaryTab') },
                {
                  value: 'transcript',
                  label: t(isTextNote ? 'detail.textTab' : 'detail.transcriptTab'),
                },
              ]}
            />
          )
        }
        actions={detail && <DetailActionsBar workspace={workspace} />}
        onDiscuss={detail && inWorkspace && assistant.agent ? discuss : undefined}
        attachments={detail && !isTextNote && <MomentAttachments detail={detail} />}
        status={detail && <ActivityStatus workspace={workspace} />}
        dialogs={detail && <DetailDialogs workspace={workspace} />}
      >
        {detail ? (
          <DetailTabPanels workspace={workspace} />
        ) : (
          <LoadingPanel workspace={workspace} />
        )}
      </DetailFrame>
    </PersonToneProvider>
  );
}

/** Shows a moment, or that the moment is loading, doesn't exist or couldn't be loaded. */
function MomentView({ workspace }: ViewProps) {
  const { t } = useTranslation();
  const { momentId, variant, detail } = workspace;
  // The store keeps one opening with its error, which may belong to another moment. If the opening
  // of moment 7 failed and this page shows moment 8, the result is undefined and the page counts
  // as loading.
  const failure = useMomentStore(({ opening }) =>
    opening.momentId === momentId ? opening.error : undefined,
  );
  usePageTitle(workspace.title.displayTitle);

  const exists = isId(momentId);
  // A loaded detail wins over an error, so a failed reload doesn't take away what the user is
  // reading. A valid id without a detail or an error means that the moment is still loading.
  if (detail || (exists && failure === undefined)) return <FramedView workspace={workspace} />;
  // Tested before the general error, because these cases offer no retry. An invalid id ends here
  // even without a failure, for example the 0 that MomentRoute passes for an unreadable id.
  if (!exists || isShutOut(failure)) {
    return (
      <Centered>
        <EmptyState
          art="not-found"
          title={t('detail.unavailable')}
          hint={t('detail.unavailableHint')}
          action={<BackToTimelineButton variant={variant} />}
        />
      </Centered>
    );
  }
  // What remains is a valid id whose loading failed for another reason, so a retry may help. The
  // handler reads the store at the time of the click and needs no subscription.
  return (
    <Centered>
      <LoadFailedView
        message={errorMessage(failure)}
        cause={failure}
        onRetry={() => useMomentStore.getState().loadMoment(momentId)}
      />
      <BackToTimelineButton variant={variant} />
    </Centered>
  );
}

/**
 * A component of its own, so that the hook's state lives below the key that MomentPage sets. If
 * MomentPage called the hook itself, the key couldn't reset that state.
 */
const OpenedMoment = (props: MomentPageProps) => (
  <MomentView workspace={useMomentWorkspace(props)} />
);

/** Shows a moment with all its actions. The key resets the state of the page when another moment is opened. */
export default function MomentPage(props: MomentPageProps) {
  // Going from moment 7 to 8 unmounts the old page, while a change of other props with the same id
  // keeps its state.
  return <OpenedMoment key={props.momentId} {...props} />;
}
