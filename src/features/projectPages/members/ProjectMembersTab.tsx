/*
 * Shows the members of a project, lets an owner change roles or remove people, and lets everyone
 * else leave. The member list is the shared state: role changes and removals first go to the
 * service and then edit the loaded list, so no reload is needed on success. Removals and leaving
 * use the same confirmation dialog, rendered once at the end. The invitations appear below for
 * users who can edit the project and load their own data.
 */
import { useAuthStore } from '#features/account/session/authStore.ts';
import { projectMembersApi } from '#features/projects/api.ts';
import type { InvitedRole, ProjectMemberRecord } from '#features/projects/memberRecords.ts';
import { patchProject } from '#features/projects/patchProject.ts';
import { canEditProject, isProjectOwner } from '#features/projects/projectRights.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { isNobodyWriting } from '#ui/environment/isNobodyWriting.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { LogOutIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import type { ProjectTabProps } from '../frame/projectTabs.ts';
import { unlessGone } from '../frame/unlessGone.ts';
import { useProjectChanges } from '../frame/useProjectChanges.ts';
import { ProjectInvitations } from './ProjectInvitations.tsx';
import { ProjectMemberRow } from './ProjectMemberRow.tsx';
import { useLeaveProject } from './useLeaveProject.ts';

/** Lists the members and invitations of a project. */
export function ProjectMembersTab({ project }: ProjectTabProps) {
  const { t } = useTranslation();
  // A string, to match the user_id of the member records. It marks the user's own row and is
  // passed on to find the invitations they created.
  const userId = useAuthStore(({ user }) => String(user?.id));
  const { project_id, role } = project;
  // An owner gets no button for leaving and can manage all rows except those with the owner role.
  const isOwner = isProjectOwner(role);
  const members = useLoaded(project_id, () => projectMembersApi.listProjectMembers(project_id));
  // Keeps up with members who join or leave meanwhile, but not while isNobodyWriting returns
  // false.
  useRevalidation(members.refresh, { eachMinute: true, canRefresh: isNobodyWriting });
  const { changeIfSure, dialog } = useProjectChanges();

  // Called by the row inside its own change call, so success and failure are reported there and
  // not here.
  async function changeRole({ user }: ProjectMemberRecord, role: InvitedRole): Promise<void> {
    try {
      const changed = await projectMembersApi.updateProjectMemberRole(
        project_id,
        user.user_id,
        role,
      );
      // Swaps in the record from the service, found by user id, and leaves the order of the list
      // as it is.
      members.change((listed) =>
        listed.map((each) => (each.user.user_id === user.user_id ? changed : each)),
      );
    } catch (failure) {
      // The member may have left the project.
      void members.refresh();
      // Thrown again because the row would otherwise take the failed save for a success and report
      // the role as changed.
      throw failure;
    }
  }

  // Asks with the member's name first; the work below runs only after a confirmation.
  const remove = ({ user: { user_id, display_name } }: ProjectMemberRecord) =>
    changeIfSure(
      {
        title: t('projects.members.removeTitle', { name: display_name }),
        description: t('projects.members.removeDescription'),
        confirmLabel: t('projects.members.remove'),
      },
      {
        async work() {
          // Comes first, so a failure that gets through leaves both the list and the count
          // untouched.
          await unlessGone(projectMembersApi.removeProjectMember(project_id, user_id));
          members.change((listed) => listed.filter(({ user }) => user.user_id !== user_id));
          // Has to follow the change above, because the new count is the length of the updated
          // list: removing one of 4 members gives 3. It reads current(), as members.value still
          // belongs to the render that started the removal. The value exists, since only a row of
          // the loaded list can start this.
          patchProject(project_id, { member_count: members.current().value!.length });
        },
        done: 'projects.members.removed',
      },
    );

  // Gets this tab's changeIfSure, so its question appears in the dialog rendered below.
  const leave = useLeaveProject(project, changeIfSure);

  return (
    <>
      <PageSection
        action={
          !isOwner && (
            <Button variant="secondary" size="sm" onClick={() => void leave()}>
              <LogOutIcon size={15} />
              {t('projects.members.leave')}
            </Button>
          )
        }
      >
        <LoadedView
          loaded={members}
          variant="inline"
          message={t('projects.members.loadFailed')}
          placeholder={<Skeleton variant="rows" rows={3} />}
        >
          {(listed) => (
            <ul
              aria-label={t('projects.detail.tabs.members')}
              className="vl-card divide-y divide-line text-sm"
            >
              {listed.map((member) => (
                <ProjectMemberRow
                  key={member.user.user_id}
                  member={member}
                  isMe={member.user.user_id === userId}
                  canManage={isOwner && member.role !== 'owner'}
                  onRole={(role) => changeRole(member, role)}
                  onRemove={() => void remove(member)}
                />
              ))}
            </ul>
          )}
        </LoadedView>
      </PageSection>
      {canEditProject(role) && <ProjectInvitations project={project} userId={userId} />}
      {dialog}
    </>
  );
}
