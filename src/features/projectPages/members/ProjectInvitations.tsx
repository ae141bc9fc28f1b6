/*
 * Creates, lists and revokes the invitation links of a project. A creation feeds three states: the
 * full response opens the window with the link, the id is remembered for the note in the row, and
 * a copy with a blank token goes to the top of the list. A revocation asks first and then swaps
 * the record in the list. Both run through the same useProjectChanges call, whose saving flag
 * locks the form and the revoke buttons.
 */
import { useState } from 'react';
import { projectMembersApi } from '#features/projects/api.ts';
import type { ProjectInvitationRecord } from '#features/projects/memberRecords.ts';
import { isProjectOwner } from '#features/projects/projectRights.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { formatDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Badge } from '#ui/common/Badge.tsx';
import { isNobodyWriting } from '#ui/environment/isNobodyWriting.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { LinkIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useProjectChanges } from '../frame/useProjectChanges.ts';
import { CreatedInvitationWindow } from './CreatedInvitationWindow.tsx';
import { type InvitationChoice, InvitationForm } from './InvitationForm.tsx';

interface ProjectInvitationRowProps {
  invitation: ProjectInvitationRecord;
  /** Whether the link was created during this visit. Each link is shown only once, when it is created. */
  wasShown: boolean;
  /** Set while a link is being created, because its window would cover the question before a revocation. */
  isCreating: boolean;
  /**
   * Undefined if the user may not revoke this invitation or if it is no longer active.
   */
  onRevoke?: () => void;
}

function ProjectInvitationRow({
  invitation: { role, status, use_count: useCount, max_uses: max, expires_at, created_by },
  wasShown,
  isCreating,
  onRevoke,
}: ProjectInvitationRowProps) {
  const { t } = useTranslation();
  const isActive = status === 'active';
  // Falsy entries are removed before joining. A max_uses of 0 selects the text for unlimited use,
  // so a limit of 0 is never shown as a number to reach.
  const details = [
    wasShown && isActive && t('projects.polish.linkShownOnce'),
    t(max > 0 ? 'projects.members.usage' : 'projects.members.usageUnlimited', {
      used: useCount,
      max,
    }),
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
        <Button variant="ghost" size="sm" disabled={isCreating} onClick={onRevoke}>
          {t('projects.members.revoke')}
        </Button>
      )}
    </li>
  );
}

/**
 * Milliseconds in a day: 24 × 60 × 60 × 1000.
 */
const day = 86_400_000;

interface ProjectInvitationsProps {
  project: ProjectRecord;
  userId: string;
}

/** Lists the invitation links of a project, with a form to create new links. */
export function ProjectInvitations({ project, userId }: ProjectInvitationsProps) {
  const { t } = useTranslation();
  const { project_id, role } = project;
  // Loaded per project, with project_id as the key.
  const invitations = useLoaded(project_id, () =>
    projectMembersApi.listProjectInvitations(project_id),
  );
  // Picks up links that others create or revoke and uses that are counted meanwhile. A refresh is
  // held back while isNobodyWriting returns false.
  useRevalidation(invitations.refresh, { eachMinute: true, canRefresh: isNobodyWriting });
  const { saving, change, changeIfSure, dialog } = useProjectChanges();
  /** The invitation that was just created. Only this response of the service contains the token for the link. */
  const [created, setCreated] = useState<ProjectInvitationRecord>();
  // Ids of the links created since this component was mounted. They are kept apart from the list
  // because a refresh replaces its records, and apart from created because closing the window
  // clears that.
  const [shownOnce, setShownOnce] = useState<readonly string[]>([]);

  // Renames role to invited, because role already means the user's own role in the project.
  const create = ({ role: invited, days, maxUses }: InvitationChoice) =>
    change({
      async work() {
        // The expiry counts from the moment of the request by the clock of this device. A choice
        // of 7 days adds 604,800,000 milliseconds to Date.now() and is sent as an ISO string in
        // UTC.
        const invitation = await projectMembersApi.createProjectInvitation(project_id, {
          role: invited,
          expires_at: new Date(Date.now() + days * day).toISOString(),
          max_uses: maxUses,
        });
        const { invitation_id: newId } = invitation;
        // Opens the window, because its token comes from this state.
        setCreated(invitation);
        setShownOnce([...shownOnce, newId]);
        // Puts the new invitation first without waiting for a reload. The list gets a copy with
        // the token blanked, while created keeps the real one for the window.
        invitations.change((listed) => [
          { ...invitation, token: '' },
          // The list already contains the invitation if it was loaded between the creation and the response.
          ...listed.filter(({ invitation_id }) => invitation_id !== newId),
        ]);
      },
    });

  // An owner can revoke every active invitation, others only the active ones they created. If
  // created_by is missing, only an owner can.
  const canRevoke = ({ status, created_by }: ProjectInvitationRecord) =>
    status === 'active' && (isProjectOwner(role) || created_by?.user_id === userId);

  // Nothing is sent to the service before the user confirms the question.
  const revoke = ({ invitation_id }: ProjectInvitationRecord) =>
    changeIfSure(
      {
        title: t('projects.polish.revokeTitle'),
        description: t('projects.polish.revokeDescription'),
        confirmLabel: t('projects.members.revoke'),
      },
      {
        async work() {
          const revoked = await projectMembersApi.revokeProjectInvitation(
            project_id,
            invitation_id,
          );
          // The returned record takes the old one's place, so the invitation stays in the list at
          // the same position. canRevoke and the badge then follow its new status.
          invitations.change((listed) =>
            listed.map((each) => (each.invitation_id === invitation_id ? revoked : each)),
          );
        },
        done: 'projects.members.revoked',
        failed: 'projects.polish.revokeFailed',
      },
    );

  // Used twice: as the heading of the section and as the accessible name of the list.
  const title = t('projects.members.invitations');
  return (
    <PageSection title={title}>
      <InvitationForm creating={saving} onCreate={(choice) => void create(choice)} />
      <LoadedView
        loaded={invitations}
        variant="inline"
        placeholder={<Skeleton variant="rows" rows={2} />}
      >
        {(listed) =>
          listed.length === 0 ? (
            <p className="text-sm text-muted">{t('projects.members.invitationsEmpty')}</p>
          ) : (
            <ul aria-label={title} className="vl-card divide-y divide-line text-sm">
              {listed.map((invitation) => (
                <ProjectInvitationRow
                  key={invitation.invitation_id}
                  invitation={invitation}
                  wasShown={shownOnce.includes(invitation.invitation_id)}
                  isCreating={saving}
                  onRevoke={canRevoke(invitation) ? () => void revoke(invitation) : undefined}
                />
              ))}
            </ul>
          )
        }
      </LoadedView>
      <CreatedInvitationWindow token={created?.token} onClose={() => setCreated(undefined)} />
      {dialog}
    </PageSection>
  );
}
