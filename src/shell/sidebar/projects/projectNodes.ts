import { matchRoutes } from 'react-router';
import {
  archivedThreads,
  threadsOfProject,
  visibleThreads,
} from '#features/assistant/chat/threads/threadLists.ts';
import type { ChatThread } from '#features/assistant/chat/threads/thread.ts';
import type { ProjectRecord } from '#features/projects/records.ts';
import type { ShellLayoutPrefs } from '../../layout/prefs.ts';
import { type ShellThread, toShellThreads } from '../threads/shellThreads.ts';

/** A project in the sidebar with what is below it. */
export interface ProjectNodeModel {
  project: ProjectRecord;
  expanded: boolean;
  /** Shows the project's files in place of its threads. */
  filesView: boolean;
  /** The page belongs to the project. */
  active: boolean;
  /** Where its folder is: on this computer, on another device, or only in the cloud. */
  placement: 'local' | 'device' | 'cloud';
  threads: ShellThread[];
  archived: ShellThread[];
}

const projectPages = [{ path: '/projects/:projectId/*' }];

/** The project that the page belongs to. */
export const currentProjectOf = (path: string): string | undefined =>
  matchRoutes(projectPages, path)?.[0]?.params.projectId;

interface Surroundings {
  projects: ProjectRecord[];
  threads: ChatThread[];
  layout: Pick<ShellLayoutPrefs, 'expandedProjects' | 'projectFileViews'>;
  /** The projects with a folder on this computer. */
  bindings: Record<string, unknown>;
  currentProject?: string;
  /** By its key. */
  currentThread?: string;
}

export const projectNodes = ({
  projects,
  threads,
  layout,
  bindings,
  currentProject,
  currentThread,
}: Surroundings): ProjectNodeModel[] =>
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
