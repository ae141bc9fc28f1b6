/*
 * Offers the less frequent actions for a moment and decides which of them apply. Ownership brings
 * the entries for projects and folders, while `offers` controls those for speakers and for
 * changing the shown text. `EditActions` maps the current tab to the matching editor and passes
 * plain handlers to `DetailEditActions`. Removing a moment from a project and regenerating its
 * summary start here but outlast the click, so `DetailMenu` holds their state above the menu's
 * entries.
 */
import { projectsOfRecording } from '#features/projects/ownRecordings.ts';
import type { ProjectReference } from '#features/projects/records.ts';
import { useProjectNames } from '#features/projects/useProjectNames.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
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
import { spokenSegments } from '../../transcript/transcriptRows.ts';
import { TranscriptSpeakerDirectory } from '../../transcript/TranscriptSpeakerDirectory.tsx';
import { SummaryActionMenu } from '../summary/SummaryActionMenu.tsx';
import type { MomentWorkspace } from '../useMomentWorkspace.ts';
import { MenuEntry } from './MenuEntry.tsx';
import { useRemoveFromProject } from './useRemoveFromProject.tsx';

interface DetailEditActionsProps {
  /** The label of the entry that calls `onEdit`. */
  editLabel: string;
  /**
   * Applies to the two editing entries. Regenerating stays available, since its visibility is
   * decided separately.
   */
  disabled: boolean;
  onEdit?: () => void;
  onBatchEdit?: () => void;
  onRegenerate?: () => void;
}

/** Menu entries for editing a summary or a transcript. An entry without a handler is hidden. */
function DetailEditActions({
  editLabel,
  disabled,
  onEdit,
  onBatchEdit,
  onRegenerate,
}: DetailEditActionsProps) {
  const { t } = useTranslation();
  return (
    <>
      {onEdit && (
        <MenuEntry icon={FilePenLineIcon} disabled={disabled} onClick={onEdit}>
          {editLabel}
        </MenuEntry>
      )}
      {onBatchEdit && (
        <MenuEntry icon={FileTextIcon} disabled={disabled} onClick={onBatchEdit}>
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

interface EditActionsProps {
  workspace: MomentWorkspace;
  onRegenerate: () => void;
}

/**
 * Works out which entries suit the shown tab. On the summary tab there is one editor, and on the
 * others the choice depends on the kind of text and on whether it has spoken segments.
 */
function EditActions({ workspace, onRegenerate }: EditActionsProps) {
  const { t } = useTranslation();
  const { moment, tab, offers, transcriptEditing } = workspace;
  const { speakerTranscript, canEditSummary, canEditTranscript } = offers;
  const onSummary = tab === 'summary';
  // Decides between editing a single line and editing all lines. Without segments there is no
  // shown line to start from.
  const hasSegments = spokenSegments(speakerTranscript).length > 0;
  // The order matters: the summary tab comes first, then a text note, which has its own editor
  // even if it has segments. A transcript without segments falls through to the editor for all
  // lines.
  function edit() {
    if (onSummary) workspace.setSummaryEditorOpen(true);
    else if (offers.isTextNote) transcriptEditing.editText();
    else if (hasSegments) transcriptEditing.editShownLine();
    else transcriptEditing.editAllLines();
  }
  const editWords = t(offers.isTextNote ? 'detail.editText' : 'detail.editTranscript');
  // Each tab has its own permission, so a user may be able to edit the transcript but not the
  // summary.
  const canEdit = onSummary ? canEditSummary : canEditTranscript;
  // The assertion on `moment` is evaluated only if both offers are true, so they must be false
  // until the moment is loaded. A failed moment has no entry for regenerating.
  const canRegenerate =
    offers.canChangeShownSummary && offers.canRegenerate && moment!.status !== 'failed';
  return (
    <DetailEditActions
      editLabel={onSummary ? t('ui2.summaryTemplateEditing.title') : editWords}
      // Disable the entries while the user edits the shown text. Without them, the menu could be empty, and its button
      // would disappear and move other buttons.
      disabled={onSummary ? workspace.summaryEditorOpen : !offers.readsTranscript}
      onEdit={canEdit ? edit : undefined}
      onBatchEdit={
        !onSummary && canEditTranscript && hasSegments ? transcriptEditing.editAllLines : undefined
      }
      onRegenerate={canRegenerate ? onRegenerate : undefined}
    />
  );
}

interface ProjectEntriesProps {
  momentId: number;
  /**
   * Gets the project together with its resolved name, so the dialog can use the same name as the
   * entry.
   */
  onRemove: (project: ProjectReference) => void;
}

/** Lists the projects that contain the moment. A click removes the moment from that project. */
function ProjectEntries({ momentId, onRemove }: ProjectEntriesProps) {
  const { t } = useTranslation();
  const nameOf = useProjectNames();
  // Search all projects, because another device may have added the moment to a project.
  useLoaded(momentId, () => useProjectSearch.getState().searchProjects());
  // Gives one entry for each project. An empty list renders nothing.
  return projectsOfRecording(momentId).map((reference) => {
    // A copy, so the reference from the shared list isn't changed.
    const project = { ...reference, name: nameOf(reference) };
    return (
      <MenuEntry
        key={project.id}
        icon={FolderMinusIcon}
        aria-haspopup="dialog"
        onClick={() => onRemove(project)}
      >
        {t('detail.takeOut.entry', { name: project.name })}
      </MenuEntry>
    );
  });
}

/** Menu with the less frequent actions for a moment. */
export function DetailMenu({ workspace }: { workspace: MomentWorkspace }) {
  const { t } = useTranslation();
  const { moment, momentId, isOwn, offers, openDialog } = workspace;
  // The dialog is rendered beside the menu and not inside it, so it doesn't depend on the menu's
  // contents staying open.
  const [removeFromProject, removeDialog] = useRemoveFromProject(momentId);
  // Held here because both sides need it: the menu shows that it's busy, and the entry in
  // `EditActions` starts the work.
  const [isRegenerating, run] = useOneAtATime();
  const { review, reviewAvailable, reviewShown, setReviewOpen } = workspace.speakers;
  // Each of the three conditions brings at least one possible entry, so without them the menu
  // would be empty. A colleague's moment with neither a speaker transcript nor changeable text is
  // such a case. The hooks above must run before this return.
  if (!isOwn && !offers.speakerTranscript && !offers.canChangeShownText) return null;
  // Switches the review on or off. All speakers are brought back only when it opens, because
  // closing it needs no preparation.
  function reviewSpeakers() {
    if (!reviewShown) review.showAllSpeakers();
    setReviewOpen(!reviewShown);
  }
  // In the entries below, reviewing speakers takes both an available review and ownership. Others
  // with a speaker transcript still get the directory, but without the review click.
  return (
    <>
      <SummaryActionMenu busy={isRegenerating}>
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
        {offers.canChangeShownText && (
          <EditActions
            workspace={workspace}
            onRegenerate={() => void run(workspace.writing.handleRegenerate)}
          />
        )}
        {/* The projects load late, so show them at the end, where they don't move other entries. */}
        {isOwn && (
          <ProjectEntries
            momentId={momentId}
            onRemove={(project) => void removeFromProject(project)}
          />
        )}
      </SummaryActionMenu>
      {removeDialog}
    </>
  );
}
