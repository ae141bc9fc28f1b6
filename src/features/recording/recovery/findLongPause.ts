import { abortableDelay } from '#base/abortable.ts';
import { stillWantedMs } from '#base/isStillWanted.ts';
import { hasOtherMembers } from '#features/projects/hasOtherMembers.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import { recordingProjects } from '#features/projects/recordingProjects.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { hasReaders } from '../start/isPrivate.ts';
import { runningTake } from '../take/take.ts';
import type { RecordingOffer } from './useRecordingOffer.ts';

/**
 * Waits until the recording of this page has been paused for so long that its user may have forgotten who reads along.
 * Returns the recording, or undefined if nobody else can read it.
 */
export async function findLongPause(signal: AbortSignal): Promise<RecordingOffer | undefined> {
  const { identity, startedAt, control, request } = runningTake() ?? {};
  if (!identity || !startedAt || !control?.pausedAt || request?.ownerId === undefined)
    return undefined;
  const { pausedAt: leftAt } = control;
  await abortableDelay(stillWantedMs('continue', leftAt), signal);
  const { ownerId } = request;
  const { idempotencyKey } = identity;
  const { activeMomentId } = useRecorderStore.getState();
  const project = recordingProjects(ownerId).find(idempotencyKey);
  // Don't wait for the service if the project had other members before. The user may continue at any moment.
  const isInSharedProject =
    project && hasOtherMembers(useProjectStore.getState().projects[project.id]);
  if (!isInSharedProject && !(await hasReaders(ownerId, idempotencyKey, activeMomentId)))
    return undefined;
  const { title } = identity;
  return { title, startedAt: startedAt.getTime(), leftAt, paused: true, isPrivate: false };
}
