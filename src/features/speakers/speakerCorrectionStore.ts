import { randomUuid } from '#base/random.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { getSignedInUserId } from '#features/account/session/authStore.ts';
import {
  isSpeakerCorrectionRunning,
  type SpeakerCorrectionEntries,
  type SpeakerCorrectionEntry,
} from '#models/speakers/correctionEntry.ts';
import type {
  MomentSpeakerCorrection,
  SpeakerCorrectionCapabilities,
  SpeakerCorrectionRequest,
} from '#models/speakers/corrections.ts';
import { speakerMapApi } from '#models/speakers/map/api.ts';
import type { SpeakerMap } from '#models/speakers/map/speakerMap.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { errorCode, isNotFoundError, isRetryableError } from '#transport/failures/errors.ts';
import { onSessionReset, sessionGuard } from '#transport/session/generation.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { speakerCorrectionApi } from './corrections/api.ts';
import { enrollNewVoice } from './corrections/enrollNewVoice.ts';
import {
  forgetStoredEntries,
  readStoredEntries,
  storeEntries,
} from './corrections/storedEntries.ts';
import { trackVoiceprintHistory } from './voiceprints/historyStore.ts';
import { useVoiceprintStore } from './voiceprints/store.ts';

/** Time between two requests for the status of a running correction. */
const pollDelayMs = 1500;
const retryDelayMs = 5000;

/** Reads and changes the speaker map of a run. The console of a broadcast uses its own implementation. */
export type SpeakerMapApi = Pick<typeof speakerMapApi, 'getSpeakerMap' | 'updateSpeakerMap'>;

interface SpeakerCorrectionState {
  /** Features that the service supports. Undefined until the service has responded. */
  capabilities?: SpeakerCorrectionCapabilities;
  /** Newest known speaker map of each run, by the run's id. */
  maps: Partial<Record<string, SpeakerMap>>;
  entries: SpeakerCorrectionEntries;
}

/** Id of the user whose unfinished corrections this page has loaded. */
let activatedUser: string | undefined;
onSessionReset(() => {
  if (activatedUser) forgetStoredEntries(activatedUser);
  activatedUser = undefined;
});

/** Sends the next request for a correction: to start it, to retry it, or to get its status. */
function askService({ request, operation, retry_key }: SpeakerCorrectionEntry) {
  if (!operation) return speakerCorrectionApi.correctMomentSpeaker(request);
  const { correction_id } = operation;
  if (!retry_key) return speakerCorrectionApi.getMomentSpeakerCorrection(correction_id);
  return speakerCorrectionApi.retryMomentSpeakerCorrection(correction_id, retry_key);
}

/** Stores the speaker corrections of this page, and the speaker maps that they change. */
export const useSpeakerCorrectionStore = createSessionStore(
  (): SpeakerCorrectionState => ({ maps: {}, entries: {} }),
  (set, get) => {
    const runs = new Map<string, Promise<void>>();
    const scheduled = new Set<string>();

    const setEntry = (key: string, entry: SpeakerCorrectionEntry): void =>
      set(({ entries }) => ({ entries: { ...entries, [key]: entry } }));

    function save(): void {
      const userId = getSignedInUserId();
      if (userId && userId === activatedUser) storeEntries(userId, get().entries);
    }

    function saveIfPossible(): void {
      try {
        save();
      } catch {
        // The correction continues without being stored. Only a reload would lose it.
      }
    }

    function receiveMap(runId: string, map: SpeakerMap): void {
      const { maps } = get();
      const currentMap = maps[runId];
      if (currentMap && BigInt(currentMap.revision) > BigInt(map.revision)) return;
      set({ maps: { ...maps, [runId]: map } });
    }

    async function loadMap(runId: string, api: SpeakerMapApi = speakerMapApi): Promise<SpeakerMap> {
      const map = await api.getSpeakerMap(runId);
      receiveMap(runId, map);
      return map;
    }

    const refreshMap = (runId: string): void => void loadMap(runId).catch(() => {});

    /** Runs a correction after a delay. */
    function schedule(key: string, delay: number): void {
      if (scheduled.has(key)) return;
      scheduled.add(key);
      setTimeout(() => {
        scheduled.delete(key);
        void run(key);
      }, delay);
    }

    function takeAnswer(
      key: string,
      entry: SpeakerCorrectionEntry,
      operation: MomentSpeakerCorrection,
    ): void {
      setEntry(key, { ...entry, operation, retry_key: undefined, error: undefined });
      saveIfPossible();
      if (operation.voiceprint) void useVoiceprintStore.getState().load({ force: true });
      trackVoiceprintHistory(operation.voiceprint?.history_reconciliation);
      refreshMap(entry.run_id);
      if (isSpeakerCorrectionRunning(operation)) schedule(key, pollDelayMs);
    }

    function takeFailure(key: string, entry: SpeakerCorrectionEntry, failure: unknown): void {
      const rejected = !entry.operation && !isRetryableError(failure);
      setEntry(key, { ...entry, rejected, error: errorMessage(failure) });
      saveIfPossible();
      if (rejected || errorCode(failure).includes('CONFLICT')) refreshMap(entry.run_id);
      if (!rejected && !isNotFoundError(failure)) schedule(key, retryDelayMs);
    }

    async function runOnce(key: string): Promise<void> {
      const entry = get().entries[key];
      if (!entry || entry.rejected) return;
      const isSameSession = sessionGuard();
      try {
        const operation = await askService(entry);
        if (isSameSession()) takeAnswer(key, entry, operation);
      } catch (failure) {
        if (isSameSession()) takeFailure(key, entry, failure);
      }
    }

    function run(key: string): Promise<void> {
      const running = runs.get(key) ?? runOnce(key).finally(() => runs.delete(key));
      runs.set(key, running);
      return running;
    }

    /** Changes an entry and stores it on the device. If storing fails, the change is undone. */
    function setStoredEntry(key: string, entry: SpeakerCorrectionEntry): void {
      const { entries } = get();
      setEntry(key, entry);
      try {
        save();
      } catch (failure) {
        set({ entries });
        throw failure;
      }
    }

    function activate(): void {
      const userId = getSignedInUserId();
      if (!userId || userId === activatedUser) return;
      activatedUser = userId;
      const entries = readStoredEntries(userId);
      set({ entries });
      for (const key of Object.keys(entries)) schedule(key, 0);
    }

    return {
      /** Loads the unfinished corrections of the signed-in user and continues them. */
      activate,

      loadCapabilities: singleFlight(async (): Promise<void> => {
        const none = { enabled: false, speaker_continuity_enabled: false };
        const load = speakerCorrectionApi.getSpeakerCorrectionCapabilities();
        set({ capabilities: await load.catch(() => none) });
      }),

      loadMap,

      /** Stores a speaker map, unless a newer map of the run is known. */
      receiveMap,

      /** Sends a correction and resolves after the first response. Later progress is stored in `entries`. */
      async submit(runId: string, request: SpeakerCorrectionRequest): Promise<void> {
        activate();
        if (!getSignedInUserId()) throw new Error('Authentication required');
        const isSameSession = sessionGuard();
        const key = request.idempotency_key;
        if (!get().entries[key]) {
          const sentRequest = await enrollNewVoice(request);
          if (!isSameSession()) return;
          if (!get().entries[key]) setStoredEntry(key, { run_id: runId, request: sentRequest });
        }
        await run(key);
      },

      /** Removes a correction after the user has seen its result. */
      dismiss(key: string): void {
        set(({ entries: { [key]: _read, ...entries } }) => ({ entries }));
        saveIfPossible();
      },

      /** Retries a correction of which a step has failed. */
      async retry(key: string): Promise<void> {
        const isSameSession = sessionGuard();
        await runs.get(key);
        const entry = get().entries[key];
        if (!isSameSession() || !entry || entry.rejected) return;
        if (entry.operation && !entry.retry_key)
          setStoredEntry(key, { ...entry, retry_key: randomUuid() });
        await run(key);
      },
    };
  },
);
