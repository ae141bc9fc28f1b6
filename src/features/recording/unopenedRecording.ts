import { createSessionStore } from '#transport/session/sessionStore.ts';

/** The moment of the last recording, until its user has opened it: nobody should have to look for their summary. */
export const useUnopenedRecording = createSessionStore(
  (): { momentId?: number; dismissToast?: () => void } => ({}),
  (set) => ({
    /** The toast tells of it where no notice does. */
    keep: (momentId: number, dismissToast: () => void): void => set({ momentId, dismissToast }),
    forget: (): void => set({ momentId: undefined, dismissToast: undefined }),
  }),
);
