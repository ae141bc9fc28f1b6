import '#base/unbuilt.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';

/** A folder on this computer that holds a project's files. */
export interface ProjectBinding {
  projectId: string;
  folderName: string;
  /** Larger for a newer binding. */
  boundAt: number;
}

/** A file that the assistant read on this computer. */
interface LocalRead {
  projectId: string;
  path: string;
  /** In milliseconds since the epoch. */
  at: number;
}

interface DesktopProjects {
  bindings: Record<string, ProjectBinding>;
  /** Folders of this computer can be used. */
  available: boolean;
  /** The latest, oldest first. */
  localReads: LocalRead[];
}

/** The projects that have a folder on this computer. */
export const useDesktopProjectStore = createSessionStore(
  (): DesktopProjects => ({ bindings: {}, available: false, localReads: [] }),
  () => ({}),
);
