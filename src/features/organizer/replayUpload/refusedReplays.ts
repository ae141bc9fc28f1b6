import { createSessionStore } from '#transport/session/sessionStore.ts';
import type { ConferenceReplayManifest } from './stagedReplays.ts';

/** The user's videos on this device that the service no longer takes. */
export const useRefusedReplays = createSessionStore(
  () => ({ replays: [] as ConferenceReplayManifest[] }),
  (set) => ({ show: (replays: ConferenceReplayManifest[]) => set({ replays }) }),
);
