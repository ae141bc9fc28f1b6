import type { ObjectStore } from './core/objectStore.ts';
import type { OneTimeCodes } from './core/oneTimeCodes.ts';
import type { State } from './core/state.ts';
import type { MomentSearch } from './moments/search.ts';
import type { DeviceConnections } from './projects/deviceConnections.ts';
import type { Collections } from './collections.ts';
import type { Sessions } from './signin/sessions.ts';
import type { RunEvents } from './summary/runEvents.ts';

/** What the service keeps. */
export interface Store {
  state: State;
  collections: Collections;
  search: MomentSearch;
  objects: ObjectStore;
  codes: OneTimeCodes;
  sessions: Sessions;
  runEvents: RunEvents;
  deviceConnections: DeviceConnections;
  /** The processing of moments and the answers of the assistant wait for it before they end. */
  processingHeld?: Promise<unknown>;
  /** How far the growth programme is ahead of the clock, and was when a test first moved it to noon. */
  growthAheadMs?: number;
  growthNoonAheadMs?: number;
}
