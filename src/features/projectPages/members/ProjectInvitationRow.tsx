/*
 * Renders one invitation as a list item with its role, a status badge and a line of details. It
 * has no state of its own, and the button for revoking appears only if the parent passes onRevoke.
 * Details that don't apply become falsy values and are filtered out before the rest is joined.
 */
import type { ProjectInvitationRecord } from '#features/projects/memberRecords.ts';
import { formatDateTime } from '#texts/dates.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Badge } from '#ui/common/Badge.tsx';
import { LinkIcon } from '#ui/icons/icons.ts';

interface ProjectInvitationRowProps {
  invitation: ProjectInvitationRecord;
  /** Its link was made during this visit, and can't be seen again. */
  wasShown: boolean;
  /**
   * Undefined hides the button.
   */
  onRevoke?: () => void;
}

export function ProjectInvitationRow({
  invitation: { role, status, use_count: used, max_uses: max, expires_at, created_by },
  wasShown,
  onRevoke,
}: ProjectInvitationRowProps) {
  const { t } = useTranslation();
  // Only an active invitation gets the accent badge and the note that its link was shown once.
  const isActive = status === 'active';
  // The usage is the one detail that is always present. With max_uses 5 and use_count 2 the text
  // gets both numbers; with max_uses 0 the text for unlimited use is chosen.
  const details = [
    wasShown && isActive && t('projects.polish.linkShownOnce'),
    t(max > 0 ? 'projects.members.usage' : 'projects.members.usageUnlimited', { used, max }),
    expires_at && t('projects.members.expires', { date: formatDateTime(expires_at) }),
    created_by && t('projects.members.createdBy', { name: created_by.display_name }),
  ];
  return (
    <li className="flex items-center gap-3 px-4 py-3">
      <LinkIcon size={16} className="shrink-0 text-muted" />
      <div className="min-w-0 flex-1">
        <p className="flex items-center gap-2">
          <span className="font-medium">{t(`projects.roles.${role}`)}</span>
          <Badge tone={isActive ? 'accent' : 'neutral'}>
            {t(`projects.members.status.${status}`)}
          </Badge>
        </p>
        <p className="text-xs text-pretty text-muted">{details.filter(Boolean).join(' · ')}</p>
      </div>
      {onRevoke && (
        <Button variant="ghost" size="sm" onClick={onRevoke}>
          {t('projects.members.revoke')}
        </Button>
      )}
    </li>
  );
}
