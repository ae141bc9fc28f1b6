import '#unbuilt.ts';
import { createSessionStore } from '#transport/http/sessionStore.ts';

interface RecorderState {
  recording: boolean;
  starting: boolean;
  stopping: boolean;
  saving: boolean;
  localCommitPending: boolean;
  /** On a phone, the user left the live view for another page. */
  minimized: boolean;
  /** In seconds. */
  elapsed: number;
  /** The moment of the running recording, once the service has made it. */
  activeMomentId?: number;
}

/** The recording on this device. */
export const useRecorderStore = createSessionStore(
  (): RecorderState => ({
    recording: false,
    starting: false,
    stopping: false,
    saving: false,
    localCommitPending: false,
    minimized: false,
    elapsed: 0,
    activeMomentId: undefined,
  }),
  (set) => ({
    returnToLive: () => set({ minimized: false }),
  }),
);
