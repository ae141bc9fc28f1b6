import type { RealtimeFinishHandle } from '#features/realtime/session/finishHandle.ts';
import { showSaving } from '#features/recorder/changes.ts';
import { followMoment } from './savedMoment.ts';

interface ActiveFinish {
  handle: RealtimeFinishHandle;
  controller: AbortController;
}

const active = new Set<ActiveFinish>();

const publish = () => showSaving(active.size > 0);

/** Runs the finish of a recording. The recorder is saving until it, and the live session, have ended. */
export async function trackRecordingFinish(
  handle: RealtimeFinishHandle,
  controller: AbortController,
  finish: () => Promise<void>,
): Promise<void> {
  const momentId = handle.momentId();
  if (momentId !== undefined) void followMoment(momentId, handle.transcriptPreview());
  const own = { handle, controller };
  active.add(own);
  publish();
  await Promise.allSettled([finish(), handle.wait()]);
  if (active.delete(own)) publish();
}

/** The user is gone: nothing more of theirs is sent. */
export function abortFinishes(): void {
  for (const { handle, controller } of active) {
    controller.abort();
    handle.destroy();
  }
  active.clear();
  publish();
}
