/*
 * Fills the chat's stores while the page or panel is mounted. One effect loads what the chat needs
 * regardless of place, two more wait for a project id or for the routines capability, and a
 * revalidation keeps the active thread fresh. Nothing is returned, so components read the results
 * from the stores.
 */
import { useEffect } from 'react';
import { useAssistantCapabilities } from '#features/account/capabilities/assistantCapabilities.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useAssistantStore } from '../../settings/assistantStore.ts';
import { useChatStore } from '../chatStore.ts';
import type { ChatWorkspace } from '../workspace.ts';

/** Loads the data that the chat needs. Errors are kept in the stores. */
export function useChatContent({ place: { projectId }, field }: ChatWorkspace): void {
  const { routines } = useAssistantCapabilities();
  useEffect(() => {
    const { loadThreads } = useChatStore.getState();
    void useProfileStore.getState().loadProfile();
    void loadThreads();
    void useMomentStore.getState().loadMoments();
  }, []);
  useRevalidation(
    () => {
      // Read the key at the time of each refresh, so that it follows the user to another thread.
      const { activeKey, refreshThread } = useChatStore.getState();
      return refreshThread(activeKey);
    },
    // A closed panel stays mounted, so check whether the text field is visible.
    { canRefresh: () => Boolean(field.current?.getClientRects().length), eachMinute: true },
  );
  useEffect(() => {
    if (projectId)
      void useChatStore
        .getState()
        .loadProjectThreads(projectId)
        .catch(() => {});
  }, [projectId]);
  useEffect(() => {
    // This flag is a dependency, so the routines also load if the capability turns on after the
    // first render.
    if (routines)
      void useAssistantStore
        .getState()
        .loadRoutines()
        .catch(() => {});
  }, [routines]);
}
