/*
 * Creates the parts of the store around one shared `State`, so that they all work on the same
 * folder. The order matters: the collections need the state, and the addresses need the grants of
 * the object store. One-time codes and device connections receive neither the state nor the
 * folder.
 */
import { openCollections } from './collections.ts';
import { ObjectAddresses } from './core/objectAddresses.ts';
import { ObjectStore } from './core/objectStore.ts';
import { OneTimeCodes } from './core/oneTimeCodes.ts';
import { State } from './core/state.ts';
import { MomentSearch } from './moments/search.ts';
import { DeviceConnections } from './projects/deviceConnections.ts';
import { Sessions } from './signin/sessions.ts';
import type { Store } from './store.ts';
import { RunEvents } from './summary/runEvents.ts';

/** Opens all data in a folder. */
export function openStore(folder: string): Store {
  const state = new State(folder);
  const collections = openCollections(state);
  const objects = new ObjectStore(state);
  return {
    state,
    collections,
    search: new MomentSearch(state, collections),
    objects,
    addresses: new ObjectAddresses(state, objects.grants),
    codes: new OneTimeCodes(),
    sessions: new Sessions(state),
    runEvents: new RunEvents(state),
    deviceConnections: new DeviceConnections(),
  };
}
