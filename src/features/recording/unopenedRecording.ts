import { createSessionStore } from '#transport/session/sessionStore.ts';

/** The moment of the last recording, until its user has opened it: nobody should have to look for their summary. */
export const useUnopenedRecording = createSessionStore(
  (): { momentId?: number } => ({}),
  (set) => ({
    keep: (momentId: number): void => set({ momentId }),
    forget: (): void => set({ momentId: undefined }),
  }),
);
