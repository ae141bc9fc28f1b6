import '#base/unbuilt.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';

/** A folder on this computer that holds a project's files. */
export interface ProjectBinding {
  projectId: string;
  folderName: string;
  /** Larger for a newer binding. */
  boundAt: number;
}

/** The projects that have a folder on this computer. */
export const useDesktopProjectStore = createSessionStore(
  (): { bindings: Record<string, ProjectBinding> } => ({ bindings: {} }),
  () => ({}),
);
