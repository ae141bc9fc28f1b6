/*
 * Collects what goes along with the next message and shows it as one wrapping row of chips. The
 * row keeps no state of its own: the thread, its meeting and the shown draft come from hooks, and
 * a change in them redraws it. Removing a chip writes back to where the data lives, so a meeting
 * leaves the workspace meeting store, while a skill or a reference leaves the draft. The project
 * chip has no remove button.
 */
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { FolderIcon, SparklesIcon, XIcon } from '#ui/icons/icons.ts';
import { showMeeting } from '../meeting/showMeeting.ts';
import { useThreadMeeting } from '../meeting/useThreadMeeting.ts';
import { turnReferences, withoutReference } from '../send/turnReferences.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';
import { useProjectName } from '../threads/useProjectName.ts';
import { useThreadBusy } from '../threads/useThreadBusy.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { writeOn } from './draftField.ts';
import { ReferenceChips } from './ReferenceChips.tsx';
import { changeShownDraft, useShownDraft } from './shownDraft.ts';
import { WorkspaceMeetingChip } from './WorkspaceMeetingChip.tsx';

interface SkillChipProps {
  name: string;
  disabled: boolean;
  onRemove: () => void;
}

function SkillChip({ name, disabled, onRemove }: SkillChipProps) {
  const { t } = useTranslation();
  return (
    <span className="vl-chat-reference">
      <SparklesIcon size={13} className="shrink-0 text-accent" />
      <span data-tooltip={t('assistant.skillPicker.hint')} className="truncate text-ink">
        /{name}
      </span>
      <IconButton
        className="vl-reach -mr-1 rounded-full p-0.5 transition-colors hover:text-ink"
        tooltip={false}
        aria-label={t('assistant.skillPicker.remove', { name })}
        disabled={disabled}
        onClick={onRemove}
      >
        <XIcon size={13} />
      </IconButton>
    </span>
  );
}

/** Shows the meeting, project, skill and files that belong to the next message. */
export function ComposerChips({ workspace: { place, field } }: { workspace: ChatWorkspace }) {
  const { t } = useTranslation();
  const { key, projectId } = useActiveThread();
  const busy = useThreadBusy();
  const draft = useShownDraft();
  // `ReferenceChips` looks up pictures in `draft.attachments` by the index in this list, so the
  // attachments have to come first here and in the same order. The same index comes back on
  // removal and tells `withoutReference` which entry to drop.
  const references = turnReferences(draft);
  const meeting = useThreadMeeting(place);
  const projectOfPlace = useProjectName(place.projectId);
  // The hook above runs in either case, because React needs the same hooks on each render. Outside
  // a thread its result is dropped, so a project alone doesn't open the row there.
  const projectName = place.kind === 'thread' ? projectOfPlace : undefined;
  if (!meeting && !projectName && !draft.skill && references.length === 0) return null;
  // The check for `undefined` matters: a meeting without `readIn` in a thread without a project
  // would otherwise compare `undefined` with `undefined` and count as a match.
  const isReadAlong = meeting?.readIn !== undefined && meeting.readIn === projectId;
  return (
    <div className="flex max-h-28 flex-wrap gap-1.5 overflow-y-auto">
      {meeting && (
        <WorkspaceMeetingChip
          title={meeting.title}
          status={meeting.status}
          disabled={busy}
          onOpen={() => showMeeting(meeting)}
          onRemove={() => useWorkspaceMeetingStore.getState().removeThreadMeeting(key)}
        />
      )}
      {projectName && (
        // Never truncate this text if it says that the members of the project can read the recording.
        <span className={cn('vl-chat-reference', isReadAlong && 'h-auto min-h-7 max-w-full py-1')}>
          <FolderIcon size={13} className="shrink-0" />
          <span className={isReadAlong ? 'wrap-anywhere' : 'truncate'}>
            {t(isReadAlong ? 'record.forProject' : 'ui2.threadView.composer.project', {
              name: projectName,
            })}
          </span>
        </span>
      )}
      {draft.skill && (
        <SkillChip
          name={draft.skill}
          disabled={busy}
          onRemove={() => {
            // The clicked button disappears together with its chip, so the text field is handed to
            // `writeOn` after the draft has changed.
            changeShownDraft({ skill: undefined });
            writeOn(field.current);
          }}
        />
      )}
      <ReferenceChips
        references={references}
        files={draft.attachments}
        disabled={busy}
        onRemove={(index) => changeShownDraft((now) => withoutReference(now, index))}
      />
    </div>
  );
}
