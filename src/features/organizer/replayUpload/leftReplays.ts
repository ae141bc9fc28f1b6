import { createSessionStore } from '#transport/session/sessionStore.ts';
import type { ConferenceReplayManifest } from './stagedReplays.ts';

/** The user's videos that this device still had when it last tried to send them. */
export const useLeftReplays = createSessionStore(
  () => ({ replays: [] as ConferenceReplayManifest[] }),
  (set) => ({ show: (replays: ConferenceReplayManifest[]) => set({ replays }) }),
);
