import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { isMomentGone } from '#models/moments/isMomentGone.ts';
import { isShutOut } from '#transport/failures/errors.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { filedLinks, linkKey, type RecordingProjectLink, waitingLinks } from './filedLinks.ts';
import { projectRecordingsApi } from './recordingsApi.ts';
import { useWorkspaceMeetingStore } from './workspaceMeetingStore.ts';

/** One that is not filed yet. */
interface FailedLink extends RecordingProjectLink {
  /** The project is gone, or takes nothing more from this user. */
  isRefused?: boolean;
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

    function settle(key: string): void {
      set({ failed: without(get().failed, key) });
      // Another window may have added to the list meanwhile.
      waiting?.write(without(waiting.read(), key));
    }

    async function file(link: RecordingProjectLink): Promise<void> {
      const key = linkKey(link);
      if (underWay.has(key)) return;
      if (filed?.has(key)) return settle(key);
      underWay.add(key);
      try {
        await projectRecordingsApi.addToProject(link.project, [link.momentId]);
        if (signal.aborted) return;
        filed?.add(key);
        settle(key);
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
