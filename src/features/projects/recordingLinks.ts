import '#base/unbuilt.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import type { ProjectReference } from './records.ts';

/** A recording that is to be filed in a project. */
export interface RecordingProjectLink {
  project: ProjectReference;
  momentId: number;
}

/** The recordings that could not be filed in their project when it was last tried. */
export const useRecordingLinkFailures = createSessionStore(
  (): { failed: RecordingProjectLink[] } => ({ failed: [] }),
  () => ({}),
);

/** Tries again to file what waits for it. */
export const retryRecordingProjectLinks = (): void => undefined;
