import { projectsOfRecording } from '#features/projects/ownRecordings.ts';
import type { ProjectReference } from '#features/projects/records.ts';
import { useProjectNames } from '#features/projects/useProjectNames.ts';
import { useTranslation } from '#i18n/texts.ts';
import {
  BookMarkedIcon,
  FilePenLineIcon,
  FileTextIcon,
  FolderMinusIcon,
  FolderPlusIcon,
  WandSparklesIcon,
} from '#ui/icons/icons.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useProjectSearch } from '../../colleagueMoments.ts';
import { TranscriptSpeakerDirectory } from '../../transcript/TranscriptSpeakerDirectory.tsx';
import { spokenSegments } from '../../transcript/transcriptRows.ts';
import type { DetailTab } from '../rules/content.ts';
import { MenuEntry } from './MenuEntry.tsx';
import { SummaryActionMenu } from '../summary/SummaryActionMenu.tsx';
import type { MomentWorkspace } from '../useMomentWorkspace.ts';
import { useTakeOut } from './useTakeOut.tsx';

interface DetailEditActionsProps {
  tab: DetailTab;
  onEdit?: () => void;
  onBatchEdit?: () => void;
  onRegenerate?: () => void;
}

/** The ways to change a summary or a transcript. Those that are not given are not offered. */
function DetailEditActions({ tab, onEdit, onBatchEdit, onRegenerate }: DetailEditActionsProps) {
  const { t } = useTranslation();
  return (
    <>
      {onEdit && (
        <MenuEntry icon={FilePenLineIcon} onClick={onEdit}>
          {t(tab === 'summary' ? 'ui2.summaryTemplateEditing.title' : 'detail.editTranscript')}
        </MenuEntry>
      )}
      {onBatchEdit && (
        <MenuEntry icon={FileTextIcon} onClick={onBatchEdit}>
          {t('detail.transcriptBatchEdit')}
        </MenuEntry>
      )}
      {onRegenerate && (
        <MenuEntry icon={WandSparklesIcon} onClick={onRegenerate}>
          {t('detail.regenerateSummary')}
        </MenuEntry>
      )}
    </>
  );
}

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
      onRegenerate={canRegenerate ? () => void workspace.writing.handleRegenerate() : undefined}
    />
  );
}

interface ProjectEntriesProps {
  momentId: number;
  onTakeOut: (project: ProjectReference) => void;
}

/** Says in which projects the moment is, and lets its maker take it out of each. */
function ProjectEntries({ momentId, onTakeOut }: ProjectEntriesProps) {
  const { t } = useTranslation();
  const nameOf = useProjectNames();
  // It may have been put there on another device.
  useLoaded(momentId, () => useProjectSearch.getState().searchProjects());
  return projectsOfRecording(momentId).map((noted) => {
    const project = { ...noted, name: nameOf(noted) };
    return (
      <MenuEntry
        key={project.id}
        icon={FolderMinusIcon}
        aria-haspopup="dialog"
        onClick={() => onTakeOut(project)}
      >
        {t('detail.takeOut.entry', { name: project.name })}
      </MenuEntry>
    );
  });
}

/** What is done with a moment less often. */
export function DetailMenu({ workspace }: { workspace: MomentWorkspace }) {
  const { t } = useTranslation();
  const { moment, momentId, isOwn, offers, openDialog } = workspace;
  const [takeOut, takeOutDialog] = useTakeOut(momentId);
  const { review, reviewAvailable, reviewShown, setReviewOpen } = workspace.speakers;
  if (!isOwn && !offers.speakerTranscript && !offers.changesSomething) return null;
  function reviewSpeakers() {
    if (!reviewShown) review.showAllSpeakers();
    setReviewOpen(!reviewShown);
  }
  return (
    <>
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
        {/* Last: what is found late moves nothing under the pointer. */}
        {isOwn && (
          <ProjectEntries momentId={momentId} onTakeOut={(project) => void takeOut(project)} />
        )}
      </SummaryActionMenu>
      {takeOutDialog}
    </>
  );
}
