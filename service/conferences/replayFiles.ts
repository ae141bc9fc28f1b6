/*
 * Lists the playable files of a broadcast, leaving video to videoReplay; for sound, the replay's
 * own files come first, and the recorded file of the moment is used only if there are none.
 */
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import type { Ground } from '../ground/calls.ts';
import { recordedFile } from '../moments/playback.ts';
import { recordingOf, videoReplay } from './broadcasts.ts';
import type { ReplayFile } from './sentVideos.ts';

/** What can be played of a broadcast. Its sound may be the recording of an organizer's own moment. */
export async function replayFiles(
  ground: Ground,
  broadcast: ConferenceBroadcast,
  kind: 'audio' | 'video',
): Promise<ReplayFile[]> {
  if (kind === 'video') return videoReplay(ground, broadcast).files;
  const recording = recordingOf(ground, broadcast);
  const files = recording?.replay.audio ?? [];
  if (!recording || files.length > 0) return files;
  const { uid, momentId } = recording;
  const moment = ground.shelves.moments.find(uid, momentId);
  // A missing moment or file gives an empty list. Seconds become milliseconds: 90 gives 90,000.
  const file = moment && (await recordedFile(ground, uid, moment));
  return file ? [{ key: file.uri, durationMs: file.durationSec * 1000 }] : [];
}
