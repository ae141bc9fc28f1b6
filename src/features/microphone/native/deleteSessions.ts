import { getNativeRecorderPlugin } from './recorderPlugin.ts';
import {
  readNativeSessionMetadata,
  removeNativeSessionMetadata,
  restoreNativeSessionMetadata,
} from './sessionMetadata.ts';

/** Deletes what the phone itself still keeps of the user's recordings. */
export async function deleteNativeRecorderSessions(userId: number): Promise<void> {
  const plugin = getNativeRecorderPlugin();
  if (typeof plugin?.listSessions !== 'function') return;
  await restoreNativeSessionMetadata();
  const { sessions } = await plugin.listSessions();
  for (const { sessionId } of sessions) {
    if (readNativeSessionMetadata(sessionId)?.ownerId !== userId) continue;
    await plugin.discard({ sessionId });
    removeNativeSessionMetadata(sessionId);
  }
}
