import { getMobilePlugin } from '#hosts/mobile.ts';
import { hooks, type RecordingRecoveries } from '#transport/hooks.ts';

let loading: Promise<RecordingRecoveries> | undefined;
let loaded: RecordingRecoveries | undefined;
/** Changes with every start and stop, so that a start that is still loading notices that it is outdated. */
let turn = 0;

async function load(): Promise<RecordingRecoveries> {
  loading ??= hooks.loadRecordingRecoveries();
  try {
    loaded = await loading;
    return loaded;
  } catch (failure) {
    loading = undefined;
    throw failure;
  }
}

async function recover(userId: number): Promise<void> {
  turn += 1;
  const ownTurn = turn;
  const recoveries = await load();
  if (ownTurn !== turn) return;
  await recoveries.activateRecordingUploadRecoveries(userId);
  if (ownTurn !== turn) return;
  if (getMobilePlugin('NativeRecorder', ['listSessions']))
    await hooks.recoverNativeRecordings(userId);
}

/** Goes on with the uploads that the user's earlier sessions left unfinished. Their failures are their own business. */
export const startUploadRecoveries = (userId: number): void => void recover(userId).catch(() => {});

export async function stopUploadRecoveries(): Promise<void> {
  turn += 1;
  await loaded?.deactivateRecordingUploadRecoveries().catch(() => {});
}

export const deleteKeptRecordings = async (userId: number): Promise<void> =>
  (await load()).deleteRecordingsOf(userId);
