/*
 * Renders one skill as a list row and leaves editing and deleting to the callbacks of its parent,
 * so it keeps no state of its own.
 */
import { useTranslation } from '#texts/texts.ts';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { EditIconButton } from '#ui/form/EditIconButton.tsx';
import { SparklesIcon } from '#ui/icons/icons.ts';
import { Badge } from '#ui/common/Badge.tsx';
import type { Skill } from '../records.ts';

interface SkillRowProps {
  skill: Skill;
  /**
   * Blocks both buttons together, so neither action can be started from this row while the parent
   * is busy.
   */
  disabled: boolean;
  onEdit: () => void;
  onDelete: () => void;
}

export function SkillRow({ skill, disabled, onEdit, onDelete }: SkillRowProps) {
  const { t } = useTranslation();
  // `library_id` only decides whether the row shows the badge for skills from the library. The
  // title also goes into both button labels, which tells the rows apart for screen readers.
  const { title, name, description, library_id } = skill;
  const edit = t('common.editNamed', { name: title });
  return (
    <li className="flex items-center gap-3 py-3 pr-2 pl-4">
      <SparklesIcon size={18} className="shrink-0 text-muted" />
      <div className="min-w-0 flex-1">
        <div className="flex flex-wrap items-center gap-x-2 gap-y-1">
          <span className="font-medium wrap-anywhere">{title}</span>
          <Badge mono>/{name}</Badge>
          {library_id && <Badge>{t('assistant.settings.skills.fromLibrary')}</Badge>}
        </div>
        <p className="text-muted wrap-anywhere">{description}</p>
      </div>
      <div className="flex shrink-0">
        <EditIconButton label={edit} disabled={disabled} onClick={onEdit} />
        <DeleteIconButton
          label={t('common.deleteNamed', { name: title })}
          disabled={disabled}
          onClick={onDelete}
        />
      </div>
    </li>
  );
}
