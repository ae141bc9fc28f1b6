import { useTranslation } from '#texts/texts.ts';
import { BookMarkedIcon, FolderPlusIcon } from '#ui/icons/icons.ts';
import { TranscriptSpeakerDirectory } from '../../transcript/TranscriptSpeakerDirectory.tsx';
import { spokenSegments } from '../../transcript/transcriptRows.ts';
import { DetailEditActions } from './DetailEditActions.tsx';
import { MenuEntry } from './MenuEntry.tsx';
import { SummaryActionMenu } from '../summary/SummaryActionMenu.tsx';
import type { MomentWorkspace } from '../useMomentWorkspace.ts';

function EditActions({ workspace }: { workspace: MomentWorkspace }) {
  const { moment, tab, offers, transcriptEditing } = workspace;
  const { speakerTranscript, canEditSummary, canEditTranscript } = offers;
  const onSummary = tab === 'summary';
  const hasSegments = spokenSegments(speakerTranscript).length > 0;
  function edit() {
    if (onSummary) workspace.setSummaryEditorOpen(true);
    else if (offers.isTextNote) transcriptEditing.editText();
    else if (hasSegments) transcriptEditing.editShownLine();
    else transcriptEditing.editAllLines();
  }
  const canEdit = onSummary ? canEditSummary : canEditTranscript;
  const canRegenerate =
    offers.changesSummary && offers.canRegenerate && moment!.status !== 'failed';
  return (
    <DetailEditActions
      tab={tab}
      onEdit={canEdit ? edit : undefined}
      onBatchEdit={
        !onSummary && canEditTranscript && hasSegments ? transcriptEditing.editAllLines : undefined
      }
      onRegenerate={
        canRegenerate
          ? () => void workspace.writing.handleRegenerate(moment!.transcript_revision)
          : undefined
      }
    />
  );
}

/** What is done with a moment less often. */
export function DetailMenu({ workspace }: { workspace: MomentWorkspace }) {
  const { t } = useTranslation();
  const { moment, isOwn, offers, openDialog } = workspace;
  const { review, reviewAvailable, reviewShown, setReviewOpen } = workspace.speakers;
  if (!isOwn && !offers.speakerTranscript && !offers.changesSomething) return null;
  function reviewSpeakers() {
    if (!reviewShown) review.showAllSpeakers();
    setReviewOpen(!reviewShown);
  }
  return (
    <SummaryActionMenu>
      {isOwn && workspace.assistant.projects && (
        <MenuEntry
          icon={FolderPlusIcon}
          aria-haspopup="dialog"
          onClick={() => openDialog({ kind: 'projects' })}
        >
          {t('ui2.shell.meeting.addToProject')}
        </MenuEntry>
      )}
      {isOwn && (
        <MenuEntry
          icon={BookMarkedIcon}
          aria-haspopup="dialog"
          onClick={() => openDialog({ kind: 'folder' })}
        >
          {t(moment?.knowledge ? 'knowledge.moveToFolder' : 'knowledge.archive')}
        </MenuEntry>
      )}
      {offers.speakerTranscript && (
        <TranscriptSpeakerDirectory
          editable={offers.speakerTranscript}
          reviewPending={review.pending}
          reviewActive={reviewShown}
          onReviewClick={reviewAvailable && isOwn ? reviewSpeakers : undefined}
        />
      )}
      {offers.changesSomething && <EditActions workspace={workspace} />}
    </SummaryActionMenu>
  );
}
