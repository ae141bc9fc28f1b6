import { useTranslation } from '#texts/texts.ts';
import { BookMarkedIcon, FolderPlusIcon } from '#ui/icons/icons.ts';
import { TranscriptSpeakerDirectory } from '../../transcript/TranscriptSpeakerDirectory.tsx';
import { spokenSegments } from '../../transcript/transcriptRows.ts';
import { DetailEditActions } from './DetailEditActions.tsx';
import { MenuEntry } from './MenuEntry.tsx';
import { SummaryActionMenu } from '../summary/SummaryActionMenu.tsx';
import type { MeetingDetailWorkspace } from '../useMeetingDetailWorkspace.ts';

function EditActions({ workspace }: { workspace: MeetingDetailWorkspace }) {
  const { moment, tab, speakerTranscript, ui2TextNote } = workspace;
  const { canEditSummary, canEditTranscript, canRegenerateSummary } = workspace;
  const { setSummaryEditorOpen, setTranscriptEditMode } = workspace;
  const onSummary = tab === 'summary';
  const hasSegments = spokenSegments(speakerTranscript).length > 0;
  const editTranscript = () =>
    setTranscriptEditMode(ui2TextNote || hasSegments ? 'inline' : 'batch');
  const canEdit = onSummary ? canEditSummary : canEditTranscript;
  const canRegenerate =
    workspace.showSummaryActions && canRegenerateSummary && moment!.status !== 'failed';
  return (
    <DetailEditActions
      tab={tab}
      onEdit={
        canEdit ? () => (onSummary ? setSummaryEditorOpen(true) : editTranscript()) : undefined
      }
      onBatchEdit={
        !onSummary && canEditTranscript && hasSegments ? workspace.editAllLines : undefined
      }
      onRegenerate={
        canRegenerate
          ? () => void workspace.handleRegenerate(moment!.transcript_revision)
          : undefined
      }
    />
  );
}

/** What is done with a moment less often. */
export function DetailMenu({ workspace }: { workspace: MeetingDetailWorkspace }) {
  const { t } = useTranslation();
  const { moment, meetingId, speakerTranscript, review, reviewShown } = workspace;
  function reviewSpeakers() {
    if (!reviewShown) review.showAllSpeakers();
    workspace.setReviewOpen(!reviewShown);
  }
  return (
    <SummaryActionMenu>
      {workspace.assistant.projects && (
        <MenuEntry
          icon={FolderPlusIcon}
          aria-haspopup="dialog"
          onClick={() => workspace.setProjectsOpen(true)}
        >
          {t('ui2.shell.meeting.addToProject')}
        </MenuEntry>
      )}
      <MenuEntry
        icon={BookMarkedIcon}
        aria-haspopup="dialog"
        onClick={() => workspace.setKnowledgeMomentId(meetingId)}
      >
        {t(moment?.knowledge ? 'knowledge.moveToFolder' : 'knowledge.archive')}
      </MenuEntry>
      {speakerTranscript && (
        <TranscriptSpeakerDirectory
          editable={speakerTranscript}
          reviewPending={review.pending}
          reviewActive={reviewShown}
          onReviewClick={workspace.reviewAvailable ? reviewSpeakers : undefined}
        />
      )}
      {workspace.showDetailActions && <EditActions workspace={workspace} />}
    </SummaryActionMenu>
  );
}
