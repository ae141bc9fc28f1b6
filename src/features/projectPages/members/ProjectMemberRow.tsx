/*
 * Renders one member of a project, with a role picker and a remove button for those who can manage
 * the member, and a plain role badge for everyone else. The row doesn't store the saved role; it
 * only remembers the one being saved, and the parent supplies the result through the member prop.
 * Removing is passed straight to the parent, which asks for confirmation.
 */
import { useState } from 'react';
import type { InvitedRole, ProjectMemberRecord } from '#features/projects/memberRecords.ts';
import { formatDate } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Badge } from '#ui/common/Badge.tsx';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { Avatar } from '#ui/status/Avatar.tsx';
import { useProjectChanges } from '../frame/useProjectChanges.ts';
import { assignableRoles } from './assignableRoles.ts';

interface ProjectMemberRowProps {
  member: ProjectMemberRecord;
  isMe: boolean;
  /**
   * Decided by the parent for this member, so it can differ from row to row.
   */
  canManage: boolean;
  /** Saves a new role. Throws if that fails. */
  onRole: (role: InvitedRole) => Promise<void>;
  /**
   * Only starts the removal; the row stays until the parent's list changes.
   */
  onRemove: () => void;
}

export function ProjectMemberRow({
  member: { user, role, joined_at },
  isMe,
  canManage,
  onRole,
  onRemove,
}: ProjectMemberRowProps) {
  const { t } = useTranslation();
  const { change } = useProjectChanges();
  /** The role that is being saved. */
  const [newRole, setNewRole] = useState<InvitedRole>();

  // Relies on onRole throwing on failure, so that change can tell it from success.
  async function changeRole(role: InvitedRole): Promise<void> {
    // Shows the chosen role at once and disables the picker, since the select prefers newRole to
    // the role of the record. This prevents a second choice for this member while the first is
    // being saved.
    setNewRole(role);
    await change({ work: () => onRole(role), done: 'projects.members.roleChanged' });
    // From here the select shows the role of the record again. The parent updates its list before
    // onRole resolves, so the picker doesn't jump back to the old role after a successful save.
    setNewRole(undefined);
  }

  return (
    <li className="flex min-h-14 items-center gap-3 px-4 py-2">
      <Avatar name={user.display_name} src={user.avatar_url || undefined} size={28} />
      <div className="min-w-0 flex-1">
        <p className="truncate">
          <span className="font-medium">{user.display_name}</span>
          {isMe && <span className="text-muted"> {t('projects.members.you')}</span>}
        </p>
        {joined_at && (
          <p className="text-xs text-muted">
            {t('projects.members.joined', { date: formatDate(joined_at) })}
          </p>
        )}
      </div>
      {canManage ? (
        <>
          <select
            className="vl-input h-9 w-auto py-0 text-sm"
            aria-label={t('common.labelled', {
              label: t('projects.members.inviteRole'),
              value: user.display_name,
            })}
            value={newRole ?? role}
            disabled={newRole !== undefined}
            onChange={({ target }) => void changeRole(target.value as InvitedRole)}
          >
            {assignableRoles.map((each) => (
              <option key={each} value={each}>
                {t(`projects.roles.${each}`)}
              </option>
            ))}
          </select>
          <DeleteIconButton label={t('projects.members.remove')} onClick={onRemove} />
        </>
      ) : (
        <Badge>{t(`projects.roles.${role}`)}</Badge>
      )}
    </li>
  );
}
