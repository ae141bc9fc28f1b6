import { useEffect, useEffectEvent } from 'react';
import { useNavigate } from 'react-router';
import { entryOf } from '#base/entryOf.ts';
import { isProjectGone } from '#features/projects/failures.ts';
import { ProjectMenu } from '#features/projects/ProjectMenu.tsx';
import { useProjectStore } from '#features/projects/projectStore.ts';
import { appRoutes } from '#routing/paths.ts';
import { useIsMounted } from '#ui/base/useIsMounted.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useChatStore } from '../chatStore.ts';
import { unansweredTurn } from '../threads/thread.ts';
import { activeThread } from '../threads/threadLists.ts';

/** Whether the thread has a draft or an unanswered question, which the user would lose on another page. */
function isWriting(): boolean {
  const thread = activeThread(useChatStore.getState());
  return unansweredTurn(thread) !== undefined || thread.draft.text.trim() !== '';
}

/**
 * Shows the menu of the thread's project. Opens the project's page if the user has lost access, because that page
 * explains the reason.
 */
export function ThreadProjectMenu({ projectId }: { projectId: string }) {
  const navigate = useNavigate();
  const isShown = useIsMounted();
  const isKnown = useProjectStore(({ projects }) => entryOf(projects, projectId) !== undefined);

  async function look(): Promise<void> {
    try {
      await useProjectStore.getState().fetchProject(projectId);
    } catch (failure) {
      if (isShown() && isProjectGone(failure))
        void navigate(appRoutes.project(projectId, 'overview'), { replace: true });
    }
  }
  // Load the project if it isn't in the user's list. This happens after an old link.
  const lookUp = useEffectEvent(look);
  useEffect(() => {
    if (!isKnown) void lookUp();
  }, [isKnown]);
  useRevalidation(
    () => (isWriting() ? useProjectStore.getState().fetchProject(projectId) : look()),
    { eachMinute: true },
  );

  return <ProjectMenu projectId={projectId} />;
}
