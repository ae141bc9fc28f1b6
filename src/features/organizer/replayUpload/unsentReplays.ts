import { createSessionStore } from '#transport/session/sessionStore.ts';
import type { ConferenceReplayManifest } from './stagedReplays.ts';

/** The videos that were still on this device after the last attempt to upload them. */
export const useUnsentReplays = createSessionStore(
  () => ({ replays: [] as ConferenceReplayManifest[] }),
  (set) => ({ show: (replays: ConferenceReplayManifest[]) => set({ replays }) }),
);
