import { matchRoutes } from 'react-router';
import type { ChatThread } from '#features/assistant/chat/threads/thread.ts';
import {
  archivedThreads,
  threadsOfProject,
  visibleThreads,
} from '#features/assistant/chat/threads/threadLists.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import type { ShellLayoutPrefs } from '../../layout/prefs.ts';
import { type ShellThread, toShellThreads } from '../threads/shellThreads.ts';

/** A project in the sidebar, with the threads below it. */
export interface ProjectNodeModel {
  project: ProjectRecord;
  expanded: boolean;
  /** Whether the project shows its files instead of its threads. */
  filesView: boolean;
  /** Whether the page belongs to the project. */
  active: boolean;
  /** Where the project's folder is: on this computer, on another device, or only in the cloud. */
  placement: 'local' | 'device' | 'cloud';
  threads: ShellThread[];
  archived: ShellThread[];
}

const projectPages = [{ path: '/projects/:projectId/*' }];

/** Returns the id of the project that the page belongs to. */
export const currentProjectOf = (path: string): string | undefined =>
  matchRoutes(projectPages, path)?.[0]?.params.projectId;

interface SidebarState {
  projects: ProjectRecord[];
  threads: ChatThread[];
  layout: Pick<ShellLayoutPrefs, 'expandedProjects' | 'projectFileViews'>;
  /** The projects that have a folder on this computer, by project id. */
  bindings: Record<string, unknown>;
  currentProject?: string;
  /** Key of the open thread. */
  currentThread?: string;
}

export const projectNodes = ({
  projects,
  threads,
  layout,
  bindings,
  currentProject,
  currentThread,
}: SidebarState): ProjectNodeModel[] =>
  projects.map((project) => {
    const id = project.project_id;
    const own = { threads: threadsOfProject(threads, id) };
    const elsewhere = project.bound_devices.length > 0 ? 'device' : 'cloud';
    return {
      project,
      expanded: layout.expandedProjects.includes(id),
      filesView: layout.projectFileViews.includes(id),
      active: id === currentProject,
      placement: id in bindings ? 'local' : elsewhere,
      threads: toShellThreads(visibleThreads(own), currentThread),
      archived: toShellThreads(archivedThreads(own), currentThread),
    };
  });
