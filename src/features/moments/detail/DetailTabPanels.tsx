import { useCallback } from 'react';
import { SourceJumpProvider } from '#features/summary/evidence/SourceJumpProvider.tsx';
import { goBackTo } from '#routing/navigation.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ArrowLeftIcon } from '#ui/icons/icons.ts';
import { TranscriptTabBody } from '../transcript/TranscriptTabBody.tsx';
import { AssistantNextStep } from './AssistantNextStep.tsx';
import { LiveSummaryNotice } from './summary/LiveSummaryNotice.tsx';
import { MomentSummaryBody } from './summary/MomentSummaryBody.tsx';
import { linesAwaited } from './rules/content.ts';
import type { MeetingDetailWorkspace } from './useMeetingDetailWorkspace.ts';

interface DetailTabPanelsProps {
  workspace: MeetingDetailWorkspace;
}

function SummaryPanel({ workspace }: DetailTabPanelsProps) {
  const { moment, processing, recordingInProgress, jumpToSource, setSummaryEditorOpen } = workspace;
  const jumpToSegment = useCallback(
    (segment_id: string) => jumpToSource?.([{ kind: 'segment', segment_id }]),
    [jumpToSource],
  );
  return (
    <>
      {recordingInProgress && <LiveSummaryNotice />}
      <MomentSummaryBody
        progressShown={processing && !recordingInProgress}
        imageRef={workspace.summaryImageRef}
        momentTitle={workspace.displayTitle}
        onGenerate={() => void workspace.handleGenerate()}
        onRegenerate={() => void workspace.handleRegenerate(moment!.transcript_revision)}
        processing={processing}
        onJumpToSegment={jumpToSegment}
        capabilities={workspace.capabilities}
        tableOfContentsControl={workspace.tableOfContentsControl}
        summaryEditorOpen={workspace.summaryEditorOpen}
        onOpenSummaryEditor={() => setSummaryEditorOpen(true)}
        onCloseSummaryEditor={() => setSummaryEditorOpen(false)}
        onShareQuote={workspace.setPosterQuote}
        renameSpeaker={workspace.renameSpeaker}
      />
      {workspace.variant === 'page' && !processing && moment!.status === 'done' && (
        <AssistantNextStep
          moment={{ id: moment!.id, title: workspace.displayTitle || moment!.title }}
        />
      )}
    </>
  );
}

/** The ways on from the transcript: along with the playback, or back to where the user came from. */
function FloatingActions({ workspace }: DetailTabPanelsProps) {
  const { t } = useTranslation();
  const { returnTo, recordingPlaying, followPlayback, activePlaybackSegmentId } = workspace;
  const canFollow = recordingPlaying && !followPlayback && activePlaybackSegmentId !== undefined;
  const canReturn = returnTo !== undefined || workspace.canReturnToSummary;
  if (!canFollow && !canReturn) return null;
  return (
    <div className="vl-detail__floating">
      {canFollow && (
        <Button variant="secondary" onClick={workspace.resumePlaybackFollow}>
          {t('detail.followPlayback')}
        </Button>
      )}
      {canReturn && (
        <Button onClick={returnTo ? () => goBackTo(returnTo) : workspace.returnToSummary}>
          <ArrowLeftIcon size={16} />
          {t(returnTo ? 'common.back' : 'detail.returnToSummary')}
        </Button>
      )}
    </div>
  );
}

/** The summary and the transcript. Both stay drawn, so that nothing is lost between them. */
export function DetailTabPanels({ workspace }: DetailTabPanelsProps) {
  const { t } = useTranslation();
  const { tab, detail, jumpToSource } = workspace;
  // What stands in for the lines until they are there is drawn for those who see it.
  const transcriptDrawn = tab === 'transcript' || !linesAwaited(detail!);
  return (
    <SourceJumpProvider jump={jumpToSource ?? null}>
      <div role="tabpanel" aria-label={t('detail.summaryTab')} hidden={tab !== 'summary'}>
        <SummaryPanel workspace={workspace} />
      </div>
      <div role="tabpanel" aria-label={t('detail.transcriptTab')} hidden={tab !== 'transcript'}>
        {transcriptDrawn && (
          <TranscriptTabBody
            detail={detail!}
            capabilities={workspace.capabilities}
            loading={workspace.detailLoading || detail!.editable_transcript === undefined}
            processing={workspace.processing}
            imageRef={workspace.transcriptImageRef}
            activeSegmentId={workspace.activePlaybackSegmentId}
            onRenameSpeaker={workspace.nameSpeaker}
            onSeekRecording={workspace.seekRecordingFromTranscript}
            editMode={workspace.transcriptEditMode}
            firstSegmentId={workspace.firstEditedSegmentId}
            onEdit={
              workspace.canEditTranscript
                ? () => workspace.setTranscriptEditMode('inline')
                : undefined
            }
            onDoneEditing={workspace.endEditingAllLines}
            onRegenerated={workspace.forgetSavedText}
            onInlineEditClosed={workspace.closeTranscriptEditor}
            onRegenerateFromSourceText={
              workspace.sourceTextSaved && workspace.canRegenerateSummary
                ? () => void workspace.handleRegenerate(workspace.moment!.transcript_revision)
                : undefined
            }
          />
        )}
      </div>
      {workspace.showTranscriptFloatingActions && <FloatingActions workspace={workspace} />}
    </SourceJumpProvider>
  );
}
