import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { isMomentGone } from '#models/moments/isMomentGone.ts';
import { isShutOut } from '#transport/failures/errors.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { filedLinks, linkKey, type RecordingProjectLink, waitingLinks } from './filedLinks.ts';
import { projectRecordingsApi } from './recordingsApi.ts';
import { useWorkspaceMeetingStore } from './workspaceMeetingStore.ts';

/** A recording that could not be added to its project. */
interface FailedLink extends RecordingProjectLink {
  /** Set when another attempt can't help, because the project is gone or accepts no recordings of this user. */
  isRefused?: boolean;
}

/** Adds recordings to their projects, and keeps a list of those that could not be added. */
export const useRecordingLinkFailures = createSessionStore(
  (): { failed: FailedLink[] } => ({ failed: [] }),
  (set, get, signal) => {
    const underWay = new Set<string>();
    let waiting: ReturnType<typeof waitingLinks> | undefined;
    let filed: ReturnType<typeof filedLinks> | undefined;

    const without = <Link extends RecordingProjectLink>(links: Link[], key: string) =>
      links.filter((link) => linkKey(link) !== key);

    function removeLink(key: string): void {
      set({ failed: without(get().failed, key) });
      // Read the stored list again, because another window may have changed it.
      waiting?.write(without(waiting.read(), key));
    }

    async function file(link: RecordingProjectLink): Promise<void> {
      const key = linkKey(link);
      if (underWay.has(key)) return;
      if (filed?.has(key)) return removeLink(key);
      underWay.add(key);
      try {
        await projectRecordingsApi.addToProject(link.project, [link.momentId]);
        if (signal.aborted) return;
        filed?.add(key);
        removeLink(key);
      } catch (failure) {
        const isRefused = isShutOut(failure);
        // Another attempt can't help, so remove the recording from the stored list. The user is informed only once.
        if (isRefused) waiting?.write(without(waiting.read(), key));
        // If the user has deleted the recording, they needn't know that it is missing in the project.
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
      /**
       * Adds the user's waiting recordings to their projects, now and whenever the user returns to the window or the
       * network is back. Returns a function that stops this.
       */
      follow(userId: number): () => void {
        waiting = waitingLinks(userId);
        filed = filedLinks(userId);
        retry();
        const listening = new AbortController();
        onFocusOrReconnect(retry, listening.signal);
        return () => listening.abort();
      },
      retry,
      /** Records that a recording is no longer in its project, so that the user is informed. */
      refuse(link: RecordingProjectLink): void {
        set({ failed: [...without(get().failed, linkKey(link)), { ...link, isRefused: true }] });
      },
      add(link: RecordingProjectLink): void {
        const key = linkKey(link);
        if (!waiting || filed?.has(key) || underWay.has(key)) return;
        const waitingLinks = waiting.read();
        if ([...waitingLinks, ...get().failed].some((each) => linkKey(each) === key)) return;
        waiting.write([...waitingLinks, link]);
        void file(link);
      },
    };
  },
);
