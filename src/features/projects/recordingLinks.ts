import { apiBaseUrl } from '#base/buildConfig.ts';
import { isRecord } from '#base/isRecord.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { storedRecord } from '#base/stored.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { projectApi } from './api.ts';
import { useProjectStore } from './projectStore.ts';
import type { ProjectReference } from './records.ts';

/** A recording that is to be filed in a project. */
export interface RecordingProjectLink {
  project: ProjectReference;
  momentId: number;
}

export const linkKey = ({ project, momentId }: RecordingProjectLink): string =>
  `${project.id}:${momentId}`;

const isLink = (value: unknown): value is RecordingProjectLink =>
  isRecord(value) &&
  Number.isSafeInteger(value.momentId) &&
  Number(value.momentId) > 0 &&
  isRecord(value.project) &&
  typeof value.project.id === 'string' &&
  typeof value.project.name === 'string';

/** What waits on this device to be filed, also when the page has been closed in between. */
const waitingLinks = (userId: number) =>
  storedRecord(`vorlane.recording-project-links.v1:${apiBaseUrl()}:${userId}`, (stored) =>
    Array.isArray(stored) ? stored.filter(isLink) : [],
  );

const without = (links: readonly RecordingProjectLink[], link: RecordingProjectLink) =>
  links.filter((each) => linkKey(each) !== linkKey(link));

/** Files recordings in their projects, and goes on trying until each is there. */
export const useRecordingLinks = createSessionStore(
  (): { failed: RecordingProjectLink[] } => ({ failed: [] }),
  (set, get, signal) => {
    let waiting: ReturnType<typeof waitingLinks> | undefined;
    const filed = new Set<string>();

    const file = singleFlight(async (link: RecordingProjectLink): Promise<void> => {
      if (filed.has(linkKey(link))) return;
      try {
        await projectApi.linkProjectMoments(link.project.id, [link.momentId]);
      } catch {
        set({ failed: [...without(get().failed, link), link] });
        return;
      }
      if (signal.aborted) return;
      filed.add(linkKey(link));
      set({ failed: without(get().failed, link) });
      waiting?.write(without(waiting.read(), link));
      useProjectStore
        .getState()
        .fetchProject(link.project.id)
        .catch(() => {});
    }, linkKey);

    /** Also what a device without storage could only remember here. */
    function retry(): void {
      const links = [...(waiting?.read() ?? []), ...get().failed];
      for (const link of links) void file(link);
    }
    return {
      retry,
      start(userId: number): void {
        waiting = waitingLinks(userId);
        retry();
      },
      add(link: RecordingProjectLink): void {
        if (!waiting || filed.has(linkKey(link))) return;
        waiting.write([...without(waiting.read(), link), link]);
        void file(link);
      },
    };
  },
);
