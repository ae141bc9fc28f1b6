import { timestampMs } from '@bufbuild/protobuf/wkt';
import { baseMimeType } from '#base/baseMimeType.ts';
import type { MomentAssetMessage } from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { MomentDetailMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { runIdOf } from '../collections.ts';
import type { Store } from '../store.ts';
import { isPlayable, recordingsAmong } from '../upload/recording.ts';
import { liveSecondsWithoutGaps } from './liveSound.ts';

/**
 * Returns the date and time in a filename. If a recording is uploaded days later, only its filename says when the
 * recording began.
 */
const beginningIn = ({ filename }: MomentAssetMessage) =>
  /-\d{8}-\d{6}(?=\.\w+$)/.exec(filename)?.[0];

function inOrderOfTime(files: MomentAssetMessage[]) {
  const areNamed = files.every(beginningIn);
  const beginningOf = (file: MomentAssetMessage) => (areNamed ? beginningIn(file)! : '');
  return files.toSorted(
    (one, other) =>
      beginningOf(one).localeCompare(beginningOf(other)) ||
      timestampMs(one.createdAt!) - timestampMs(other.createdAt!),
  );
}

/** Returns all files of a moment that hold sound, the earliest first. */
const allFilesOf = ({ collections }: Store, uid: number, { sources }: MomentDetailMessage) =>
  inOrderOfTime(recordingsAmong(collections, uid, sources).filter(isPlayable));

/** Returns the files that can be joined with the first one. */
function joinableAmong(files: MomentAssetMessage[]) {
  // Some uploads add the codec to the type, so compare only the type without the codec.
  const typeOf = ({ mimeType }: MomentAssetMessage) => baseMimeType(mimeType);
  return files.filter((file) => typeOf(file) === typeOf(files[0]!));
}

/** Returns the files that are played as the recording of a moment, the earliest first. */
export const playedFilesOf = (store: Store, uid: number, detail: MomentDetailMessage) =>
  joinableAmong(allFilesOf(store, uid, detail));

export const secondsOf = (files: { durationSec: number }[]) =>
  files.reduce((sum, { durationSec }) => sum + durationSec, 0);

/**
 * Smaller differences in length are ignored, because lengths are in whole seconds and devices measure them differently.
 */
const toleratedSeconds = 2;
/** A file that begins this much later than the live sound is the continuation of an interrupted recording. */
const continuedAfterMs = 3000;

/** Whether a moment's recording is played from the sound that arrived live, because its files lack a part of it. */
export function isLiveSoundPlayed(store: Store, uid: number, detail: MomentDetailMessage) {
  const { id } = detail.moment!;
  const liveSeconds = liveSecondsWithoutGaps(store.objects, uid, id);
  const allFiles = allFilesOf(store, uid, detail);
  if (allFiles.length === 0) return liveSeconds > 0;
  const playedFiles = joinableAmong(allFiles);
  const playedSeconds = secondsOf(playedFiles);
  // The length of the files is unknown.
  if (playedSeconds === 0) return false;
  // The files of other types hold sound that the live sound lacks.
  if (secondsOf(allFiles) > liveSeconds + toleratedSeconds) return false;
  // `createdAt` is the start of the recording, while `startedAt` is the start of the latest summary.
  const begunAt = store.collections.runs.find(uid, runIdOf(id))?.createdAt;
  const isContinuation =
    begunAt && timestampMs(playedFiles[0]!.createdAt!) > timestampMs(begunAt) + continuedAfterMs;
  return liveSeconds > playedSeconds + (isContinuation ? 0 : toleratedSeconds);
}
