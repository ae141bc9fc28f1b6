/*
 * Takes the token from the URL, loads a preview of the invitation and lets the user accept it.
 * Someone who is already a member goes straight to the project's recordings, as does a user who
 * has just joined. An invalid invitation ends in the same empty state whether the preview or the
 * later acceptance reveals it. Other failures of the acceptance go through `save`, and the card
 * stays so that the user can try again.
 */
import { useState } from 'react';
import { Navigate, useNavigate, useParams } from 'react-router';
import { projectMembersApi } from '#features/projects/api.ts';
import { isInvitationInvalid, projectErrorKey } from '#features/projects/failures.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { useIsMounted } from '#ui/base/useIsMounted.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { FolderXIcon } from '#ui/icons/icons.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { InvitationCard } from './InvitationCard.tsx';

/** After joining, show the project's recordings, because the project's first page may be an empty chat. */
const toRecordings = (projectId: string) => appRoutes.project(projectId, 'meetings');

/** The page that an invitation link opens. */
export default function ProjectInvitationPage() {
  const { token } = useParams();
  const { t } = useTranslation();
  // Without a token there is nothing to preview. `replace` keeps this address out of the history,
  // so going back doesn't lead here again.
  if (!token) return <Navigate replace to={appRoutes.projects} />;
  return (
    <PageFrame width="read">
      <PageHeader title={t('projects.join.title')} />
      <Invitation key={token} token={token} />
    </PageFrame>
  );
}

/**
 * The parent uses the token as the key, so another link starts with fresh state and `isRefused`
 * doesn't carry over from the previous invitation.
 */
function Invitation({ token }: { token: string }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const show = useToast();
  const { saving, save } = useSaving();
  const preview = useLoaded(token, () => projectMembersApi.previewProjectInvitation(token));
  // Needed beside `preview.error`, because the preview may have loaded well before the acceptance
  // was refused.
  const [isRefused, setRefused] = useState(false);
  const isShown = useIsMounted();
  const toProjects = () => void navigate(appRoutes.projects);

  async function accept(): Promise<void> {
    // Assigned inside the callback, and so still undefined after a refusal or a failed request.
    let project: ProjectRecord | undefined;
    await save(
      async () => {
        try {
          project = await projectMembersApi.acceptProjectInvitation(token);
        } catch (failure) {
          // The invitation may have become invalid since the page was opened.
          if (!isInvitationInvalid(failure)) throw failure;
          // The refusal isn't thrown again, so `save` sees no failure and the page shows the empty
          // state instead of an error message.
          setRefused(true);
        }
      },
      (failure) => t(projectErrorKey(failure, 'projects.join.failed')),
    );
    if (!project) return;
    // Runs even if the user has left the page meanwhile, because the membership exists by now and
    // the store should know the project.
    useProjectStore.getState().upsertProject(project);
    show(t('projects.join.accepted'), 'success');
    // Only the navigation depends on the page still being shown. Otherwise a late response would
    // pull the user away from the page they went to.
    if (isShown()) void navigate(toRecordings(project.project_id), { replace: true });
  }

  if (isRefused || isInvitationInvalid(preview.error))
    return (
      <EmptyState
        icon={FolderXIcon}
        title={t('projects.join.invalid')}
        hint={t('projects.join.invalidHint')}
        action={
          <Button variant="secondary" size="sm" onClick={toProjects}>
            {t('projects.join.toProjects')}
          </Button>
        }
      />
    );
  return (
    <LoadedView
      loaded={preview}
      message={t('projects.polish.previewFailed')}
      placeholder={<Skeleton className="h-64" />}
    >
      {(invitation) =>
        invitation.already_member ? (
          <Navigate replace to={toRecordings(invitation.project_id)} />
        ) : (
          <InvitationCard
            invitation={invitation}
            accepting={saving}
            onAccept={() => void accept()}
            onLater={toProjects}
          />
        )
      }
    </LoadedView>
  );
}
