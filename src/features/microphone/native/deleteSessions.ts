import { getNativeRecorderPlugin } from './recorderPlugin.ts';
import {
  readNativeSessionMetadata,
  removeNativeSessionMetadata,
  restoreNativeSessionMetadata,
} from './sessionMetadata.ts';

/** Deletes the user's recordings that the phone itself still keeps. */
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
