import { useState } from 'react';
import { projectMembersApi } from '#features/projects/api.ts';
import type { ProjectInvitationRecord } from '#features/projects/memberRecords.ts';
import { isProjectOwner } from '#features/projects/projectRights.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { useTranslation } from '#texts/texts.ts';
import { isNobodyWriting } from '#ui/environment/isNobodyWriting.ts';
import { useKeptFresh } from '#ui/environment/keepFresh.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useProjectChanges } from '../frame/useProjectChanges.ts';
import { CreatedInvitationWindow } from './CreatedInvitationWindow.tsx';
import { type InvitationChoice, InvitationForm } from './InvitationForm.tsx';
import { ProjectInvitationRow } from './ProjectInvitationRow.tsx';

const day = 86_400_000;

interface ProjectInvitationsProps {
  project: ProjectRecord;
  userId: string;
}

/** The links that make people members of the project. */
export function ProjectInvitations({ project, userId }: ProjectInvitationsProps) {
  const { t } = useTranslation();
  const { project_id, role } = project;
  const invitations = useLoaded(project_id, () =>
    projectMembersApi.listProjectInvitations(project_id),
  );
  useKeptFresh(invitations.refresh, { always: true, canRefresh: isNobodyWriting });
  const { saving, change, changeIfSure, dialog } = useProjectChanges();
  /** Only here is the token of its link. */
  const [created, setCreated] = useState<ProjectInvitationRecord>();
  const [shownOnce, setShownOnce] = useState<readonly string[]>([]);

  const create = ({ role: invited, days, maxUses }: InvitationChoice) =>
    change({
      async work() {
        const invitation = await projectMembersApi.createProjectInvitation(project_id, {
          role: invited,
          expires_at: new Date(Date.now() + days * day).toISOString(),
          max_uses: maxUses,
        });
        setCreated(invitation);
        setShownOnce([...shownOnce, invitation.invitation_id]);
        invitations.change((known) => [{ ...invitation, token: '' }, ...known]);
      },
    });

  const canRevoke = ({ status, created_by }: ProjectInvitationRecord) =>
    status === 'active' && (isProjectOwner(role) || created_by?.user_id === userId);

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
          invitations.change((known) =>
            known.map((each) => (each.invitation_id === invitation_id ? revoked : each)),
          );
        },
        done: 'projects.members.revoked',
        failed: 'projects.polish.revokeFailed',
      },
    );

  const title = t('projects.members.invitations');
  return (
    <PageSection title={title}>
      <InvitationForm creating={saving} onCreate={(choice) => void create(choice)} />
      <LoadedView
        loaded={invitations}
        variant="inline"
        placeholder={<Skeleton variant="rows" rows={2} />}
      >
        {(known) =>
          known.length === 0 ? (
            <p className="text-sm text-muted">{t('projects.members.invitationsEmpty')}</p>
          ) : (
            <ul aria-label={title} className="vl-card divide-y divide-line text-sm">
              {known.map((invitation) => (
                <ProjectInvitationRow
                  key={invitation.invitation_id}
                  invitation={invitation}
                  wasShown={shownOnce.includes(invitation.invitation_id)}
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
