import { getNativeRecorderPlugin } from './recorderPlugin.ts';
import {
  readNativeSessionMetadata,
  removeNativeSessionMetadata,
  restoreNativeSessionMetadata,
} from './sessionMetadata.ts';

/**
 * Deletes a recording from the phone. Removes the metadata last. Otherwise, a recording that could not be deleted would
 * be found again without its owner.
 */
export async function deleteNativeSession(sessionId: string): Promise<void> {
  await getNativeRecorderPlugin()?.discard({ sessionId });
  removeNativeSessionMetadata(sessionId);
}

/** Deletes the user's recordings that the phone itself still keeps. */
export async function deleteNativeRecorderSessions(userId: number): Promise<void> {
  const plugin = getNativeRecorderPlugin();
  if (typeof plugin?.listSessions !== 'function') return;
  await restoreNativeSessionMetadata();
  const { sessions } = await plugin.listSessions();
  for (const { sessionId } of sessions) {
    if (readNativeSessionMetadata(sessionId)?.ownerId === userId)
      await deleteNativeSession(sessionId);
  }
}
