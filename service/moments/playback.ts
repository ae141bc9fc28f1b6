import { writeFile } from 'node:fs/promises';
import { timestampMs } from '@bufbuild/protobuf/wkt';
import { baseMimeType } from '#base/baseMimeType.ts';
import { nameWithoutExtension } from '#base/nameWithoutExtension.ts';
import { RealtimeFinalizationState } from '#schema/agent/summary/v1/run_pb.ts';
import { type MomentAssetMessage, SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { MomentDetailMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { ServiceContext } from '../controller.ts';
import type { Store } from '../store.ts';
import { isSeekable } from '../upload/isSeekable.ts';
import { joinAudio } from '../upload/joinAudio.ts';
import { isPlayable, recordingsAmong } from '../upload/recording.ts';
import { createAsset, withAddress } from '../upload/storedFile.ts';
import { changeMoment } from './changeMoment.ts';
import {
  forgetLiveSound,
  liveSecondsWithoutGaps,
  liveSeconds,
  liveSoundFile,
} from './liveSound.ts';
import { hasLostDevice } from './lostDevice.ts';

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

/**
 * Returns the files that are played as the recording of a moment, the earliest first. Leaves out files of a different
 * type, because they can't be joined with the first file.
 */
function filesOf(store: Store, uid: number, detail: MomentDetailMessage) {
  const files = allFilesOf(store, uid, detail);
  // Some uploads add the codec to the type, so compare only the type without the codec.
  const kind = baseMimeType(files[0]?.mimeType ?? '');
  return files.filter(({ mimeType }) => baseMimeType(mimeType) === kind);
}

const secondsOf = (files: { durationSec: number }[]) =>
  files.reduce((sum, { durationSec }) => sum + durationSec, 0);

/**
 * Smaller differences in length are ignored, because lengths are in whole seconds and devices measure them differently.
 */
const toleratedSeconds = 2;
/** A file that begins this much later than the live sound is the continuation of an interrupted recording. */
const continuedAfterMs = 3000;

/**
 * Whether the live sound is longer than the files that would be played. Returns false if the files of all types together
 * are longer than the live sound, because they hold sound that the live sound lacks.
 */
function isLiveSoundLonger(store: Store, uid: number, detail: MomentDetailMessage) {
  const live = liveSecondsWithoutGaps(store.objects, uid, detail.moment!.id);
  const files = filesOf(store, uid, detail);
  if (files.length === 0) return live > 0;
  const seconds = secondsOf(files);
  // `createdAt` is the start of the recording, while `startedAt` is the start of the latest summary.
  const begunAt = store.collections.runs.find(uid, detail.moment!.summaryRunId)?.createdAt;
  const isContinuation =
    begunAt && timestampMs(files[0]!.createdAt!) > timestampMs(begunAt) + continuedAfterMs;
  return (
    seconds > 0 &&
    live > seconds + (isContinuation ? 0 : toleratedSeconds) &&
    live >= secondsOf(allFilesOf(store, uid, detail)) - toleratedSeconds
  );
}

/**
 * Returns the folder for the files that are made from a moment's recording. They are deleted when the recording
 * changes.
 */
export const madeFor = (uid: number, momentId: bigint) => `${uid}/recordings/${momentId}/`;

/**
 * Returns the grant for files that are made from a moment (see `grants.ts`). The files are stored only
 * if the moment still exists.
 */
export const momentGrant = (uid: number, momentId: bigint) => `moment ${uid} ${momentId}`;

const isFilm = ({ mimeType }: MomentAssetMessage) => /^video\//i.test(mimeType);

/** Returns the filename and type for playing a recording. Only the sound of a video is played. */
function soundOf(file: MomentAssetMessage) {
  const { filename, mimeType } = file;
  if (!isFilm(file)) return { filename, mimeType };
  const [type, ending] =
    baseMimeType(mimeType) === 'video/webm' ? ['audio/webm', 'webm'] : ['audio/mp4', 'm4a'];
  return { filename: `${nameWithoutExtension(filename)}.${ending}`, mimeType: type };
}

/** Returns the key of a file that is made from a moment's recording. With further parts, the file gets another key. */
const keyOf = (uid: number, momentId: bigint, kind: string, files: MomentAssetMessage[]) =>
  madeFor(uid, momentId) + [kind, ...files.map(({ id }) => id)].join('-');

const findMade = ({ collections }: Store, key: string) =>
  collections.assets.with({ uri: key })[0]?.item;

/** Stores the asset of a file that was made, unless another request that waited for the same file has stored it. */
const takeMade = (store: Store, uid: number, key: string, filename: string, seconds: number) =>
  findMade(store, key) ??
  createAsset(store, uid, key, {
    filename,
    sourceType: SourceType.AUDIO,
    durationSec: Math.ceil(seconds),
  });

/** Returns the live sound of a moment as a file, or undefined if the recording itself replaces it in the meantime. */
async function liveFile(store: Store, uid: number, detail: MomentDetailMessage) {
  const { objects, collections } = store;
  const { id, title } = detail.moment!;
  const kind = `live-${liveSecondsWithoutGaps(objects, uid, id)}`;
  const key = keyOf(uid, id, kind, filesOf(store, uid, detail));
  const existingFile = findMade(store, key);
  if (existingFile) return existingFile;
  const write = (path: string) => writeFile(path, liveSoundFile(objects, uid, id));
  try {
    await objects.makeOnce(key, 'audio/wav', write, { grant: momentGrant(uid, id) });
  } catch (failure) {
    const now = collections.moments.find(uid, id);
    if (now && isLiveSoundLonger(store, uid, now)) throw failure;
    return undefined;
  }
  return takeMade(store, uid, key, `${title || 'Vorlane'}.wav`, liveSeconds(objects, uid, id));
}

/** Returns the sound of several files, of a video, or of a file in which players can't seek, as one file. */
async function joinedFile(
  store: Store,
  uid: number,
  momentId: bigint,
  files: MomentAssetMessage[],
) {
  const { objects, collections } = store;
  const first = files[0]!;
  const { filename, mimeType } = soundOf(first);
  const key = keyOf(uid, momentId, isFilm(first) ? 'sound' : 'joined', files);
  const existingFile = findMade(store, key);
  if (existingFile) return existingFile;
  const paths = files.map(({ uri }) => objects.pathOf(uri));
  const write = (path: string) => joinAudio(paths, mimeType, path);
  try {
    await objects.makeOnce(key, mimeType, write, { grant: momentGrant(uid, momentId) });
  } catch {
    // A player may be able to play a file that can't be read here.
    return !isFilm(first) && collections.moments.find(uid, momentId) ? first : undefined;
  }
  return takeMade(store, uid, key, filename, secondsOf(files));
}

/** Returns the whole recording of a moment as one file, or undefined if there is none yet. */
export async function recordedFile(
  store: Store,
  uid: number,
  detail: MomentDetailMessage,
): Promise<MomentAssetMessage | undefined> {
  const { id, summaryRunId } = detail.moment!;
  // While a device is recording, the live sound still grows.
  const isGrowing =
    isStillRecording(store, uid, summaryRunId) && !hasLostDevice(store, uid, summaryRunId);
  if (!isGrowing && isLiveSoundLonger(store, uid, detail)) {
    const live = await liveFile(store, uid, detail);
    if (live) return live;
  }
  // The recording may have replaced the live sound in the meantime, so read the moment again.
  const latest = store.collections.moments.find(uid, id);
  const files = latest ? filesOf(store, uid, latest) : [];
  const [first] = files;
  if (!first) return undefined;
  const isPlayedAsItIs =
    files.length === 1 &&
    !isFilm(first) &&
    isSeekable(await store.objects.readBeginning(first.uri), first.mimeType);
  return isPlayedAsItIs ? first : joinedFile(store, uid, id, files);
}

/** Returns the recording of a moment with an address at which it can be played. */
export async function recordingOf(
  context: ServiceContext,
  call: ApiRequest,
  detail: MomentDetailMessage,
) {
  const file = await recordedFile(context, call.uid, detail);
  return file && withAddress(context, call, file);
}

/** Whether a device is still recording, or may continue the recording. */
export const isStillRecording = ({ collections }: Store, uid: number, runId: string) =>
  collections.runs.find(uid, runId)?.realtimeFinalization?.state ===
  RealtimeFinalizationState.RECEIVING;

function forgetMade({ objects, collections }: Store, uid: number, momentId: bigint) {
  const folder = madeFor(uid, momentId);
  for (const { id, uri } of collections.assets.of(uid)) {
    if (uri.startsWith(folder)) collections.assets.delete(uid, id);
  }
  objects.deleteFolder(folder);
}

/**
 * Updates a moment after another file of its recording has arrived. Deletes outdated joined files, and live sound that
 * is no longer needed.
 */
export function takeRecording(store: Store, uid: number, momentId: bigint) {
  const detail = store.collections.moments.get(uid, momentId);
  forgetMade(store, uid, momentId);
  const isNeeded = isStillRecording(store, uid, detail.moment!.summaryRunId);
  if (!isNeeded && !isLiveSoundLonger(store, uid, detail))
    forgetLiveSound(store.objects, uid, momentId);
  const durationSec = Math.max(detail.moment!.durationSec, secondsOf(filesOf(store, uid, detail)));
  changeMoment(store.collections, uid, momentId, { durationSec });
}

export function forgetRecording(store: Store, uid: number, momentId: bigint) {
  forgetMade(store, uid, momentId);
  forgetLiveSound(store.objects, uid, momentId);
}
