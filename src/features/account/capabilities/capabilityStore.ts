/*
 * Keeps the assistant's features for the current session and loads them on demand. A response, or
 * an error that shows the endpoint doesn't exist, makes the store ready; another error only raises
 * the failure count, from which useAssistantCapabilities derives the delay of its next attempt.
 */
import { singleFlight } from '#base/singleFlight.ts';
import { isUnknownCall } from '#transport/failures/errors.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { capabilitiesApi } from './api.ts';

/** Features of the assistant that the signed-in user can use. */
export interface AssistantCapabilities {
  agent: boolean;
  routines: boolean;
  skills: boolean;
  memory: boolean;
  projects: boolean;
  connectors: string[];
}

/**
 * Serves both as the value before the first response and as the result for a service without an
 * assistant. The known field tells the two apart.
 */
const noCapabilities: AssistantCapabilities = {
  agent: false,
  routines: false,
  skills: false,
  memory: false,
  projects: false,
  connectors: [],
};

interface CapabilityState {
  capabilities: AssistantCapabilities;
  /**
   * Describes the latest request only. After a failed reload, the status is 'failed' while known
   * stays true and the earlier capabilities remain.
   */
  status: 'idle' | 'loading' | 'ready' | 'failed';
  /** Whether the service has responded. */
  known: boolean;
  /** Number of failed requests since the last response. */
  failures: number;
}

export const useAssistantCapabilityStore = createSessionStore(
  (): CapabilityState => ({
    capabilities: noCapabilities,
    status: 'idle',
    known: false,
    failures: 0,
  }),
  (set, get) => {
    const storeCapabilities = (capabilities: AssistantCapabilities) =>
      set({ capabilities, status: 'ready', known: true, failures: 0 });

    const request = singleFlight(async () => {
      // Changes nothing but the status, so components keep the last capabilities during a reload
      // and the failure count survives until a response. Two failures followed by a success give
      // 1, 2 and then 0.
      set({ status: 'loading' });
      try {
        storeCapabilities(await capabilitiesApi.getAssistantCapabilities());
      } catch (failure) {
        // A service without an assistant doesn't have this endpoint.
        if (isUnknownCall(failure)) storeCapabilities(noCapabilities);
        else set(({ failures }) => ({ status: 'failed', failures: failures + 1 }));
      }
    });
    return {
      // Errors end up in the state, so callers must read the status rather than wait for a
      // rejection. Use force to reload capabilities that are already there.
      load: (force = false): Promise<void> =>
        get().status === 'ready' && !force ? Promise.resolve() : request(),
    };
  },
);
