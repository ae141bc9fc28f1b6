import { formatShortDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { MoreMenu } from '#ui/common/MoreMenu.tsx';
import { useIsPast } from '#ui/environment/useIsPast.ts';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { PencilIcon } from '#ui/icons/icons.ts';
import { CompletionIcon } from '#ui/motion/CompletionIcon.tsx';
import type { Todo } from './todo.ts';

interface TodoRowProps {
  todo: Todo;
  /**
   * Shows the icon as pending and blocks editing and deleting. The status control doesn't look at
   * it, but depends on `disabled` alone.
   */
  busy: boolean;
  /** Whether the status can't be changed now. */
  disabled: boolean;
  compact: boolean;
  onStatus: (status: Todo['status']) => void;
  /**
   * Without this callback, there is no edit action. If `onDelete` is missing too, the row leaves
   * out the whole actions area.
   */
  onEdit?: () => void;
  onDelete?: () => void;
}

const statuses = ['pending', 'completed'] as const;

export function TodoRow({ compact, ...row }: TodoRowProps) {
  const { t } = useTranslation();
  const { todo, busy, disabled, onStatus } = row;
  const { title, content, due_at } = todo;
  const completed = todo.status === 'completed';
  const isOverdue = useIsPast(due_at) && !completed;
  const icon = <CompletionIcon completed={completed} pending={busy} />;
  // The name needs its capital letter, because JSX takes a lowercase tag for an HTML element.
  const Actions = compact ? TodoButtons : TodoMenu;
  return (
    <div className="flex items-start gap-3 py-3">
      {compact ? (
        <IconButton
          className="vl-reach mt-px rounded-full hover:text-accent disabled:cursor-default"
          tooltip={false}
          aria-label={t(completed ? 'todos.markPending' : 'todos.markCompleted', { title })}
          disabled={disabled}
          onClick={() => onStatus(completed ? 'pending' : 'completed')}
        >
          {icon}
        </IconButton>
      ) : (
        <span className="mt-px">{icon}</span>
      )}
      <div className="min-w-0 flex-1 text-sm">
        <p className={cn('wrap-anywhere', completed && 'text-muted line-through')}>{title}</p>
        {content && <p className="line-clamp-2 wrap-anywhere text-muted">{content}</p>}
        {due_at && (
          <p className={cn('text-xs', isOverdue ? 'text-danger' : 'text-muted')}>
            {isOverdue && `${t('profile.goalDeadline.overdue')} · `}
            {t('todos.due', { date: formatShortDateTime(due_at) })}
          </p>
        )}
      </div>
      {!compact && (
        <select
          className="vl-input -my-1 w-auto shrink-0 py-1"
          aria-label={t('todos.statusLabel', { title })}
          value={todo.status}
          disabled={disabled}
          onChange={({ target }) => onStatus(target.value as Todo['status'])}
        >
          {statuses.map((status) => (
            <option key={status} value={status}>
              {t(`todos.status.${status}`)}
            </option>
          ))}
        </select>
      )}
      {(row.onEdit || row.onDelete) && <Actions {...row} />}
    </div>
  );
}

/**
 * `compact` has done its work once the row has chosen a component, so the actions don't get it.
 */
type ActionsProps = Omit<TodoRowProps, 'compact'>;

function TodoButtons({ todo: { title }, busy, onEdit, onDelete }: ActionsProps) {
  const { t } = useTranslation();
  return (
    <div className="-my-1.5 flex shrink-0 pointer-coarse:-my-3">
      {onEdit && (
        <IconButton
          className="size-8 rounded-md text-faint hover:text-ink aria-disabled:opacity-45 pointer-coarse:size-11"
          tooltip={t('common.edit')}
          aria-label={t('common.editNamed', { name: title })}
          // Not `disabled`, because the button gets the focus back while the edited todo is being saved.
          aria-disabled={busy || undefined}
          onClick={busy ? undefined : onEdit}
        >
          <PencilIcon size={15} />
        </IconButton>
      )}
      {onDelete && (
        <DeleteIconButton
          className="pointer-coarse:size-11"
          title={t('common.delete')}
          label={t('common.deleteNamed', { name: title })}
          disabled={busy}
          onClick={onDelete}
        />
      )}
    </div>
  );
}

function TodoMenu({ busy, onEdit, onDelete }: ActionsProps) {
  const { t } = useTranslation();
  return (
    <MoreMenu label={t('todos.moreActions')} className="-my-1" disabled={busy}>
      {onEdit && <DropdownMenu.Item onSelect={onEdit}>{t('common.edit')}</DropdownMenu.Item>}
      {onDelete && (
        <DropdownMenu.Item danger onSelect={onDelete}>
          {t('common.delete')}
        </DropdownMenu.Item>
      )}
    </MoreMenu>
  );
}
