/*
 * Gathers everything that the workspace sidebar draws into one object: lists derived from several
 * stores, their loading and error states, and the callbacks that change them. Threads and projects
 * are read from their stores and joined with the layout, the bindings and the current route into
 * project nodes, and the personal lists are cut from the same threads. The model keeps almost no
 * state of its own, so a callback writes to a store and the change comes back through the next
 * render. Both lists are loaded again after mounting and whenever useRevalidation calls for it.
 */
import { useEffect, useState } from 'react';
import { afterUserBlocking } from '#base/userBlocking.ts';
import { useChatStore } from '#features/assistant/chat/chatStore.ts';
import {
  archivedThreads,
  threadsOfProject,
  visibleThreads,
} from '#features/assistant/chat/threads/threadLists.ts';
import { useThreadActions } from '#features/assistant/chat/threads/useThreadActions.ts';
import { useDesktopProjectStore } from '#features/projects/device/desktopProjectStore.ts';
import { useProjectList, useProjectStore } from '#features/projects/projectStore.ts';
import { useCreateProjectForm } from '#features/projects/useCreateProjectForm.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { parseThreadRoute } from '#routing/threadRoute.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { openNewThread } from '../commands/commands.ts';
import { useCommandScope } from '../commands/commandScope.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { projectNodes } from './projects/projectNodes.ts';
import { useProjectThreads } from './projects/useProjectThreads.ts';
import { listedThreads } from './threads/listedThreads.ts';
import { toShellThreads } from './threads/shellThreads.ts';

export type WorkspaceSidebarModel = ReturnType<typeof useWorkspaceSidebarModel>;

/**
 * The store is looked up at the moment of the call, so these functions need nothing from a render
 * and keep one identity for effects and callers.
 */
const reloadProjects = () => useProjectStore.getState().loadProjects('all');
const reloadThreads = () => useChatStore.getState().loadThreads();
const reloadAll = () => Promise.all([reloadProjects(), reloadThreads()]);

/** Returns the user's projects and threads for the workspace sidebar, with all actions. */
export function useWorkspaceSidebarModel() {
  const { go, projectId: currentProject } = useCommandScope();
  const path = useCurrentPath();
  const route = parseThreadRoute(path);
  const expandedProjects = useShellLayoutStore((layout) => layout.expandedProjects);
  const projectFileViews = useShellLayoutStore((layout) => layout.projectFileViews);
  const creating = useShellLayoutStore((layout) => layout.creatingProject);
  const { toggleProject, toggleProjectView, setCreatingProject } = useShellLayoutStore.getState();
  // React calls listedThreads once as the initializer and keeps the selector that it returns, so
  // each render passes the same selector to the chat store.
  const [listed] = useState(listedThreads);
  const threads = useChatStore(listed);
  const activeKey = useChatStore((chat) => chat.activeKey);
  // A thread whose first question has failed has no URL, so find the thread by its key.
  const currentThread =
    route &&
    threads.find(({ key, threadId }) =>
      route.threadId ? threadId === route.threadId : key === activeKey,
    )?.key;
  const threadsError = useChatStore((profile) => profile.threadsError);
  const threadsRead = useChatStore((profile) => profile.threadsReady);
  const { items, error } = useProjectList('all');
  const bindings = useDesktopProjectStore((desktop) => desktop.bindings);
  const [threadActions, confirmDialog] = useThreadActions();
  // Runs once the project exists: its node is opened in the list first, and then the form is
  // closed.
  const form = useCreateProjectForm(({ project_id }) => {
    toggleProject(project_id, true);
    setCreatingProject(false);
  });
  // The return value of afterUserBlocking becomes the cleanup of the effect, while `void` drops
  // the promise of the reload itself.
  useEffect(() => afterUserBlocking(() => void reloadAll()), []);
  useRevalidation(reloadAll);

  // Before the first load `items` is undefined, so the nodes are built from an empty list and
  // `projectsLoading` tells that case from having no projects.
  const projects = projectNodes({
    projects: items ?? [],
    threads,
    layout: { expandedProjects, projectFileViews },
    bindings,
    currentProject,
    currentThread,
  });
  useProjectThreads(projects);

  const openedProject = route?.threadId && route.projectId;
  // Opens the project of the thread in the route. The open projects are read from the store here
  // and are no dependency, so a user can close the project while its thread stays on screen.
  // Moving to another thread of that project opens it again.
  useEffect(() => {
    const { expandedProjects: open } = useShellLayoutStore.getState();
    if (openedProject && !open.includes(openedProject)) toggleProject(openedProject, true);
  }, [openedProject, route?.threadId, toggleProject]);

  const personal = { threads: threadsOfProject(threads) };
  // Projects count as loading or failed only while there is no list, so a failed reload leaves the
  // known projects on screen and shows up in `projectsError` alone. For threads, an error counts
  // as failed even if some are listed.
  return {
    route,
    projects,
    projectsLoading: !items && !error,
    projectsFailed: !items && error !== undefined,
    projectsError: error,
    reloadProjects,
    threadsLoading: !threadsRead,
    threadsFailed: threadsError !== undefined,
    threadsError,
    reloadThreads,
    personalThreads: toShellThreads(visibleThreads(personal), currentThread),
    personalArchived: toShellThreads(archivedThreads(personal), currentThread),
    threadActions,
    confirmDialog,
    toggleProject,
    toggleProjectView,
    newThread: (projectId?: string) => void openNewThread(go, projectId),
    creating,
    setCreating: setCreatingProject,
    savingProject: form.saving,
    createProjectError: form.nameErrorText,
    clearCreateProjectError: form.clearNameError,
    // Resolves to false when the form yields no project, so the caller can keep the name field
    // open.
    createProject: async (name: string) => (await form.create(name)) !== undefined,
  };
}
