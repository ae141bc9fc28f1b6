import { createSessionStore } from '#transport/session/sessionStore.ts';

/** The moment of the last recording, until the user opens the moment or records again. */
export const useUnopenedRecording = createSessionStore(
  (): { momentId?: number; dismissToast?: () => void } => ({}),
  (set) => ({
    /** `dismissToast` closes the toast about the recording. It is called when the page shows a notice instead. */
    keep: (momentId: number, dismissToast: () => void): void => set({ momentId, dismissToast }),
    forget: (): void => set({ momentId: undefined, dismissToast: undefined }),
  }),
);
