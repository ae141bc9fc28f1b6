/*
 * Draws an opened moment as a summary panel and a transcript panel that share one workspace
 * object. The tab in the workspace decides which panel is hidden, and the source jump provider
 * around both lets a statement in the summary lead to its passage in the transcript. An outdated
 * summary yields one regenerate handler, which both panels receive. The floating buttons appear
 * below the panels if the moment has a readable transcript and no soft keyboard is open. The
 * detail must be loaded before this is rendered, because it is read without a check.
 */
import { useMemo } from 'react';
import { SourceJumpProvider } from '#features/summary/evidence/SourceJumpProvider.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { goBackTo } from '#routing/navigation.ts';
import { Button } from '#ui/base/Button.tsx';
import { useSoftKeyboardOpen } from '#ui/environment/softKeyboard.ts';
import { ArrowLeftIcon } from '#ui/icons/icons.ts';
import { recordingLabels } from '../activity/momentActivity.ts';
import { useMomentActivity } from '../activity/useMomentActivity.ts';
import { TranscriptTabBody } from '../transcript/TranscriptTabBody.tsx';
import { areLinesLoading } from './rules/content.ts';
import { resolveCorrectedSource } from './rules/correctedSources.ts';
import { SummaryPanel } from './summary/SummaryPanel.tsx';
import type { MomentWorkspace } from './useMomentWorkspace.ts';

interface DetailTabPanelsProps {
  workspace: MomentWorkspace;
}

/** Returns a function that generates the summary again, or undefined if the summary is up to date. */
const regenerateIfOutdated = ({ writing, offers, processing }: MomentWorkspace) =>
  offers.isSummaryOutdated && offers.canRegenerate && !processing
    ? writing.handleRegenerate
    : undefined;

/**
 * Shows a button that scrolls to the passage being played, and a button that returns to the previous place, such as the
 * summary.
 */
function FloatingActions({ workspace }: DetailTabPanelsProps) {
  const { t } = useTranslation();
  const { returnTo, jumps, playback } = workspace;
  const { recordingPlaying, followPlayback, activePlaybackSegmentId } = playback;
  // A paused recording, a player that is already being followed, or a playback position without a
  // passage leaves nothing to scroll to, so each of these removes the button.
  const canFollow = recordingPlaying && !followPlayback && activePlaybackSegmentId !== undefined;
  // Either way back is enough to show the button. If both exist, returnTo wins for the label and
  // for the click, so the two must keep testing the same value.
  const canReturn = returnTo !== undefined || jumps.canReturnToSummary;
  if (!canFollow && !canReturn) return null;
  return (
    <div className="vl-detail__floating">
      {canFollow && (
        <Button variant="secondary" onClick={playback.resumePlaybackFollow}>
          {t('detail.followPlayback')}
        </Button>
      )}
      {canReturn && (
        <Button onClick={returnTo ? () => goBackTo(returnTo) : jumps.returnToSummary}>
          <ArrowLeftIcon size={16} />
          {t(returnTo ? 'common.back' : 'detail.returnToSummary')}
        </Button>
      )}
    </div>
  );
}

/**
 * Shows the summary and the transcript. Both stay mounted, so that they keep their state when the user switches tabs.
 */
export function DetailTabPanels({ workspace }: DetailTabPanelsProps) {
  const { t } = useTranslation();
  const { tab, detail, offers } = workspace;
  const { jumpToSource } = workspace.jumps;
  const keyboardOpen = useSoftKeyboardOpen();
  const activity = useMomentActivity(detail!.moment);
  // This is undefined unless the summary is outdated, may be regenerated and isn't being
  // processed, so the panels can tell from the handler alone whether to offer it.
  const regenerateOutdated = regenerateIfOutdated(workspace);
  // Don't render a hidden transcript while its lines are loading, because it would only be a placeholder.
  const transcriptDrawn = tab === 'transcript' || !areLinesLoading(detail!);
  // The resolver depends on the detail alone. Memoizing it gives the provider the same function
  // after a tab switch or a playback update, and a new one when the detail object is replaced.
  const resolveSource = useMemo(() => resolveCorrectedSource(detail!), [detail]);
  return (
    <SourceJumpProvider jump={jumpToSource ?? null} resolveSource={resolveSource}>
      <div role="tabpanel" aria-label={t('detail.summaryTab')} hidden={tab !== 'summary'}>
        <SummaryPanel workspace={workspace} onRegenerateOutdated={regenerateOutdated} />
      </div>
      <div
        role="tabpanel"
        aria-label={t(offers.isTextNote ? 'detail.textTab' : 'detail.transcriptTab')}
        hidden={tab !== 'transcript'}
      >
        {transcriptDrawn && (
          <TranscriptTabBody
            detail={detail!}
            capabilities={workspace.capabilities}
            processing={workspace.processing}
            recordingLabel={
              workspace.recordingInProgress ? 'record.dockRecording' : recordingLabels[activity]
            }
            activeSegmentId={workspace.playback.activePlaybackSegmentId}
            onRenameSpeaker={workspace.speakers.nameSpeaker}
            onSeekRecording={workspace.playback.seekRecordingFromTranscript}
            editing={workspace.transcriptEditing}
            canEdit={offers.canEditTranscript}
            onSaved={workspace.rereadMoment}
            onRegenerateFromSourceText={regenerateOutdated}
          />
        )}
      </div>
      {offers.readsTranscript && !keyboardOpen && <FloatingActions workspace={workspace} />}
    </SourceJumpProvider>
  );
}
