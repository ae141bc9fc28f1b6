import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { isMomentGone } from '#models/moments/isMomentGone.ts';
import { isShutOut } from '#transport/failures/errors.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { projectRecordingsApi } from './recordingsApi.ts';
import { linkKey, type RecordingProjectLink, storedLinks } from './storedLinks.ts';
import { useWorkspaceMeetingStore } from './workspaceMeetingStore.ts';

/** A recording that could not be added to its project. */
interface FailedLink extends RecordingProjectLink {
  /** Set when another attempt can't help, because the project is gone or accepts no recordings of this user. */
  isRefused?: boolean;
}

/** Adds a recording to its project. "failed" means that a later attempt may succeed. */
async function addToProject({
  project,
  momentId,
}: RecordingProjectLink): Promise<'added' | 'momentDeleted' | 'refused' | 'failed'> {
  try {
    await projectRecordingsApi.addToProject(project, [momentId]);
    return 'added';
  } catch (failure) {
    if (!isShutOut(failure)) return 'failed';
    return (await isMomentGone(momentId)) ? 'momentDeleted' : 'refused';
  }
}

/** Adds recordings to their projects, and keeps a list of those that could not be added. */
export const useRecordingLinkFailures = createSessionStore(
  (): { failed: FailedLink[] } => ({ failed: [] }),
  (set, get, signal) => {
    /** The keys of the links whose requests are running or have succeeded. */
    const sentKeys = new Set<string>();
    /** Undefined until `follow` is called for the user. */
    let stored: ReturnType<typeof storedLinks> | undefined;

    const failedExcept = (link: RecordingProjectLink) =>
      get().failed.filter((each) => linkKey(each) !== linkKey(link));
    const showFailure = (link: FailedLink) => set({ failed: [...failedExcept(link), link] });

    function finish(link: RecordingProjectLink): void {
      stored?.finish(link);
      set({ failed: failedExcept(link) });
    }

    async function sendLink(link: RecordingProjectLink): Promise<void> {
      const key = linkKey(link);
      // Since the last attempt, another window may have added the recording, or the user may have removed it again.
      if (stored?.isFinished(link)) return finish(link);
      if (sentKeys.has(key)) return;
      sentKeys.add(key);
      const result = await addToProject(link);
      if (signal.aborted) return;
      // If the user has deleted the recording, they needn't know that it is missing in the project.
      if (result === 'added' || result === 'momentDeleted') return finish(link);
      sentKeys.delete(key);
      if (result === 'failed') return showFailure(link);
      // Another attempt can't help, so the user is informed only once.
      stored?.remove(link);
      useWorkspaceMeetingStore.getState().leaveProject(link.project.id);
      showFailure({ ...link, isRefused: true });
    }

    function retry(): void {
      // Failed links are missing in the stored list if another window has sent them or if the storage is full.
      const failed = get().failed.filter(({ isRefused }) => !isRefused);
      for (const link of [...(stored?.waiting() ?? []), ...failed]) void sendLink(link);
    }

    return {
      /**
       * Adds the user's waiting recordings to their projects, now and whenever the user returns to the window or the
       * network is back. Returns a function that stops this.
       */
      follow(userId: number): () => void {
        stored = storedLinks(userId);
        retry();
        const listening = new AbortController();
        onFocusOrReconnect(retry, listening.signal);
        return () => listening.abort();
      },
      retry,
      /** Informs the user that a recording is no longer in its project. */
      showRemoval: (link: RecordingProjectLink): void => showFailure({ ...link, isRefused: true }),
      /** Adds a recording to its project. Does nothing if this was already tried. */
      add(link: RecordingProjectLink): void {
        const key = linkKey(link);
        if (!stored || sentKeys.has(key) || stored.isFinished(link)) return;
        if ([...stored.waiting(), ...get().failed].some((each) => linkKey(each) === key)) return;
        stored.add(link);
        void sendLink(link);
      },
    };
  },
);
