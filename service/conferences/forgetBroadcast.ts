/*
 * Removes stored data of a broadcast: either everything, when the broadcast itself goes, or only
 * the videos filmed during one recording. Both ways end in `forgetVideos`, which without a filter
 * covers the whole broadcast.
 */
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import type { ConferenceReplayUpload } from '#schema/vorlane/conference/v1/replay_upload_pb.ts';
import type { Store } from '../store.ts';
import { deleteBroadcastRecording, isRecordingOf } from './broadcastRecording.ts';
import { endPicture } from './liveMedia.ts';
import { publicPartsOf } from './publicParts.ts';
import { forgetVideos, indexOfFilmedPart, startOfVideo } from './sentVideos.ts';

/**
 * The stored broadcast goes last, after the recording, videos and live picture that are looked up
 * through it.
 */
export function forgetBroadcast(store: Store, uid: number, broadcast: ConferenceBroadcast) {
  const { broadcastId } = broadcast;
  deleteBroadcastRecording(store, broadcast);
  forgetVideos(store, { broadcastId });
  endPicture(store, broadcast);
  store.collections.broadcasts.delete(uid, broadcastId);
}

/**
 * Deletes the videos that were filmed during a recording. Called when the recording is deleted, because the videos
 * contain its sound.
 */
export function forgetFilmed(store: Store, broadcasts: ConferenceBroadcast[], momentId: bigint) {
  for (const broadcast of broadcasts) {
    // The recording and its videos are matched by their index, so both must be looked up in this
    // same list.
    const parts = publicPartsOf(store, broadcast);
    const recordingIndex = parts.findIndex(isRecordingOf(momentId));
    const isOfRecording = (video: ConferenceReplayUpload) =>
      indexOfFilmedPart(parts, startOfVideo(video)) === recordingIndex;
    forgetVideos(store, broadcast, isOfRecording);
  }
}
