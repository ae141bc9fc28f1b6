import { isRecord } from '#base/isRecord.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { isMomentGone } from '#models/moments/isMomentGone.ts';
import { isShutOut } from '#transport/failures/errors.ts';
import { userRecord } from '#transport/session/userStorage.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { projectRecordingsApi } from './recordingsApi.ts';
import { isProject } from './recordingProjects.ts';
import type { ProjectReference } from './records.ts';
import { useWorkspaceMeetingStore } from './workspaceMeetingStore.ts';

/** A recording that is to be filed in a project. */
export interface RecordingProjectLink {
  project: ProjectReference;
  momentId: number;
}

/** One that is not filed yet. */
interface FailedLink extends RecordingProjectLink {
  /** The project is gone, or takes nothing more from this user. */
  isRefused?: boolean;
}

export const linkKey = ({ project, momentId }: RecordingProjectLink): string =>
  `${project.id}:${momentId}`;

const isLink = (value: unknown): value is RecordingProjectLink =>
  isRecord(value) &&
  Number.isSafeInteger(value.momentId) &&
  (value.momentId as number) > 0 &&
  isProject(value.project);

/** What waits to be filed for a user, also after a reload or a sign-out. */
const waitingLinks = (userId: number) =>
  userRecord('projectLinks', (stored) => (Array.isArray(stored) ? stored.filter(isLink) : []), {
    userId,
  });

/** More than anybody may go on with. */
const mostFiled = 100;

/** What was filed for a user, by its key. Whoever has taken it out of its project since does not find it there again. */
function filedLinks(userId: number) {
  const { read, write } = userRecord(
    'filedLinks',
    (stored) => (Array.isArray(stored) ? stored.filter((key) => typeof key === 'string') : []),
    { userId },
  );
  return {
    has: (key: string) => read().includes(key),
    add: (key: string) => write([...read(), key].slice(-mostFiled)),
  };
}

/** Files recordings in their projects, and knows those that are still missing there. */
export const useRecordingLinkFailures = createSessionStore(
  (): { failed: FailedLink[] } => ({ failed: [] }),
  (set, get, signal) => {
    const underWay = new Set<string>();
    let waiting: ReturnType<typeof waitingLinks> | undefined;
    let filed: ReturnType<typeof filedLinks> | undefined;

    const without = <Link extends RecordingProjectLink>(links: Link[], key: string) =>
      links.filter((link) => linkKey(link) !== key);

    async function file(link: RecordingProjectLink): Promise<void> {
      const key = linkKey(link);
      if (filed?.has(key) || underWay.has(key)) return;
      underWay.add(key);
      try {
        await projectRecordingsApi.addToProject(link.project, [link.momentId]);
        if (signal.aborted) return;
        filed?.add(key);
        set({ failed: without(get().failed, key) });
        // Another window may have added to the list meanwhile.
        waiting?.write(without(waiting.read(), key));
      } catch (failure) {
        const isRefused = isShutOut(failure);
        // To say so once is enough.
        if (isRefused) waiting?.write(without(waiting.read(), key));
        // Whoever has deleted the recording misses it nowhere.
        const isMissed = !isRefused || !(await isMomentGone(link.momentId));
        if (signal.aborted) return;
        if (isRefused && isMissed)
          useWorkspaceMeetingStore.getState().leaveProject(link.project.id);
        const others = without(get().failed, key);
        set({ failed: isMissed ? [...others, { ...link, isRefused }] : others });
      } finally {
        underWay.delete(key);
      }
    }

    function retry(): void {
      const failed = get().failed.filter(({ isRefused }) => !isRefused);
      const links = [...(waiting?.read() ?? []), ...failed];
      links.forEach((link) => void file(link));
    }

    return {
      /** Takes up what the user left, now and whenever they or the network are back. Returns what stops it. */
      follow(userId: number): () => void {
        waiting = waitingLinks(userId);
        filed = filedLinks(userId);
        retry();
        const listening = new AbortController();
        onFocusOrReconnect(retry, listening.signal);
        return () => listening.abort();
      },
      retry,
      /** Notes that a recording is in its project no more. */
      refuse(link: RecordingProjectLink): void {
        set({ failed: [...without(get().failed, linkKey(link)), { ...link, isRefused: true }] });
      },
      add(link: RecordingProjectLink): void {
        const key = linkKey(link);
        if (!waiting || filed?.has(key) || underWay.has(key)) return;
        const known = waiting.read();
        if ([...known, ...get().failed].some((each) => linkKey(each) === key)) return;
        waiting.write([...known, link]);
        void file(link);
      },
    };
  },
);
