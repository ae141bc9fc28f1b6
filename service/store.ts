import type { Collections } from './collections.ts';
import type { ObjectAddresses } from './core/objectAddresses.ts';
import type { ObjectStore } from './core/objectStore.ts';
import type { OneTimeCodes } from './core/oneTimeCodes.ts';
import type { State } from './core/state.ts';
import type { MomentSearch } from './moments/search.ts';
import type { DeviceConnections } from './projects/deviceConnections.ts';
import type { Sessions } from './signin/sessions.ts';
import type { RunEvents } from './summary/runEvents.ts';

/** The data of the service, and the objects that give access to it. */
export interface Store {
  state: State;
  collections: Collections;
  search: MomentSearch;
  objects: ObjectStore;
  addresses: ObjectAddresses;
  codes: OneTimeCodes;
  sessions: Sessions;
  runEvents: RunEvents;
  deviceConnections: DeviceConnections;
  /** Set by tests. Moments and answers of the assistant are completed only after this promise. */
  processingHeld?: Promise<unknown>;
  /**
   * Set by tests: how far the clock of the growth programme is ahead of the real clock. `growthNoonAheadMs` is the part
   * that leads to noon of the same day.
   */
  growthAheadMs?: number;
  growthNoonAheadMs?: number;
}
