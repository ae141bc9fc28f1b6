import type { DBSchema } from 'idb';
import { createDatabase } from '#base/database.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import type { ConferenceRealtimeCheckpoint } from './conferenceCheckpoint.ts';

interface Checkpoints extends DBSchema {
  checkpoints: { key: string; value: { key: string; checkpoint: ConferenceRealtimeCheckpoint } };
}

const database = createDatabase<Checkpoints>({
  name: 'vorlane-conference-realtime-recovery',
  version: 1,
  upgrade: (stores) => void stores.createObjectStore('checkpoints', { keyPath: 'key' }),
});

export const conferenceCheckpointKey = (
  ownerId: number,
  { conference_id, session_id, broadcast_id }: ConferenceRecordingTarget,
): string =>
  [ownerId, conference_id, session_id, broadcast_id].filter((id) => id !== undefined).join(':');

export const readCheckpoint = (key: string): Promise<unknown> =>
  database.read(['checkpoints'], async (stores) => {
    const record = await stores.objectStore('checkpoints').get(key);
    return record?.checkpoint;
  });

export const writeCheckpoint = (
  key: string,
  checkpoint: ConferenceRealtimeCheckpoint,
): Promise<void> => database.put('checkpoints', { key, checkpoint });

export const removeCheckpointsOf = (ownerId: number): Promise<void> =>
  database.write(['checkpoints'], (stores) =>
    stores.objectStore('checkpoints').delete(IDBKeyRange.bound(`${ownerId}:`, `${ownerId}:\uffff`)),
  );

export const removeCheckpoint = (key: string): Promise<void> =>
  database.write(['checkpoints'], (stores) => stores.objectStore('checkpoints').delete(key));
