import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { FolderIcon, SparklesIcon, XIcon } from '#ui/icons/icons.ts';
import { showMeeting } from '../meeting/showMeeting.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { ReferenceChips } from './ReferenceChips.tsx';
import type { Composer } from './useComposer.ts';
import { WorkspaceMeetingChip } from './WorkspaceMeetingChip.tsx';

interface ComposerChipsProps {
  composer: Composer;
  /** The project of the thread. */
  projectName?: string;
}

function SkillChip({ composer }: { composer: Composer }) {
  const { t } = useTranslation();
  const name = composer.next.skill!;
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
        disabled={composer.busy}
        onClick={composer.removeSkill}
      >
        <XIcon size={13} />
      </IconButton>
    </span>
  );
}

/** Shows the meeting, project, skill and files that belong to the next message. */
export function ComposerChips({ composer, projectName }: ComposerChipsProps) {
  const { t } = useTranslation();
  const { busy, meeting, thread, next, references } = composer;
  if (!meeting && !projectName && !next.skill && references.length === 0) return null;
  const isReadAlong = meeting?.readIn !== undefined && meeting.readIn === thread.projectId;
  return (
    <div className="flex max-h-24 flex-wrap gap-1.5 overflow-y-auto">
      {meeting && (
        <WorkspaceMeetingChip
          title={meeting.title}
          status={meeting.status}
          disabled={busy}
          onOpen={() => showMeeting(meeting)}
          onRemove={() => useWorkspaceMeetingStore.getState().remove(thread.key)}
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
      {next.skill && <SkillChip composer={composer} />}
      <ReferenceChips
        references={references}
        files={next.attachments}
        disabled={busy}
        onRemove={composer.removeReference}
      />
    </div>
  );
}
