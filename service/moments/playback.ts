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
import { forgetLiveSound, heardSeconds, liveSeconds, liveSoundFile } from './liveSound.ts';
import { hasLostDevice } from './lostDevice.ts';

/** A recording says in its name when it began. Of a copy that is sent whole, maybe days later, nothing else does. */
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

/**
 * The files that make up a moment's recording, the earliest first: one that was broken off and continued arrives in
 * several. Only files of one kind can become one.
 */
function filesOf({ collections }: Store, uid: number, { sources }: MomentDetailMessage) {
  const files = inOrderOfTime(recordingsAmong(collections, uid, sources).filter(isPlayable));
  // Whether a type names its codec depends on the way that the file has come.
  const kind = baseMimeType(files[0]?.mimeType ?? '');
  return files.filter(({ mimeType }) => baseMimeType(mimeType) === kind);
}

const secondsOf = (files: { durationSec: number }[]) =>
  files.reduce((sum, { durationSec }) => sum + durationSec, 0);

/** Lengths are told in whole seconds, and each device measures them in its own way. */
const toleratedSeconds = 2;
/** A recording that begins so much later than its live sound is the continuation of one that was broken off. */
const continuedAfterMs = 3000;

/** Whether more was heard live than the files of the moment hold. */
function isMoreHeard(store: Store, uid: number, detail: MomentDetailMessage) {
  const live = heardSeconds(store.objects, uid, detail.moment!.id);
  const files = filesOf(store, uid, detail);
  if (files.length === 0) return live > 0;
  const seconds = secondsOf(files);
  // When the run began to sum it up is another matter.
  const begunAt = store.collections.runs.find(uid, detail.moment!.summaryRunId)?.createdAt;
  const isContinuation =
    begunAt && timestampMs(files[0]!.createdAt!) > timestampMs(begunAt) + continuedAfterMs;
  return seconds > 0 && live > seconds + (isContinuation ? 0 : toleratedSeconds);
}

/** Holds what was made of the recording of a moment, as long as that stays as it is. */
export const madeFor = (uid: number, momentId: bigint) => `${uid}/recordings/${momentId}/`;

/** Under this grant, what is made of a moment is kept only if that is still there. */
export const momentGrant = (uid: number, momentId: bigint) => `moment ${uid} ${momentId}`;

const isFilm = ({ mimeType }: MomentAssetMessage) => /^video\//i.test(mimeType);

/** Whoever may hear a recording is not shown who speaks: of a film, its sound counts. */
function soundOf(file: MomentAssetMessage) {
  const { filename, mimeType } = file;
  if (!isFilm(file)) return { filename, mimeType };
  const [type, ending] =
    baseMimeType(mimeType) === 'video/webm' ? ['audio/webm', 'webm'] : ['audio/mp4', 'm4a'];
  return { filename: `${nameWithoutExtension(filename)}.${ending}`, mimeType: type };
}

/** All that was sent of the recording of a moment, as one file. */
export async function recordedFile(
  context: ServiceContext,
  uid: number,
  detail: MomentDetailMessage,
): Promise<MomentAssetMessage | undefined> {
  const { objects, collections } = context;
  const { id, title, summaryRunId } = detail.moment!;
  const files = filesOf(context, uid, detail);
  const [first] = files;
  const isMade =
    isStillMade(context, uid, summaryRunId) && !hasLostDevice(context, uid, summaryRunId);
  // Of its live sound there will be more.
  if (isMade && !first) return undefined;
  const isLive = !isMade && isMoreHeard(context, uid, detail);
  // Named after what it is made of, as another file, or a device that was lost, may arrive while it is made.
  const heard = `live-${heardSeconds(objects, uid, id)}`;
  const made = files.some(isFilm) ? 'sound' : 'joined';
  const parts = [isLive ? heard : made, ...files.map((file) => file.id)];
  const key = madeFor(uid, id) + parts.join('-');
  const conditions = { grant: momentGrant(uid, id) };
  const findMade = () => collections.assets.with({ uri: key })[0]?.item;
  const earlier = findMade();
  if (earlier) return earlier;
  if (isLive) {
    try {
      await objects.makeOnce(
        key,
        'audio/wav',
        (path) => writeFile(path, liveSoundFile(objects, uid, id)),
        conditions,
      );
    } catch (failure) {
      // The recording itself may have arrived, and have taken the place of the live sound.
      const now = collections.moments.find(uid, id);
      if (now && isMoreHeard(context, uid, now)) throw failure;
      return now && recordedFile(context, uid, now);
    }
  } else {
    if (!first) return undefined;
    const { mimeType } = soundOf(first);
    const paths = files.map(({ uri }) => objects.pathOf(uri));
    const isAsItCame = files.length === 1 && !isFilm(first);
    if (isAsItCame && isSeekable(await objects.readBeginning(first.uri), mimeType)) return first;
    try {
      await objects.makeOnce(key, mimeType, (to) => joinAudio(paths, mimeType, to), conditions);
    } catch {
      // What cannot be read here, a player may still play as it came.
      return !isFilm(first) && collections.moments.find(uid, id) ? first : undefined;
    }
  }
  // Who waited for the same file may have been faster.
  const madeMeanwhile = findMade();
  if (madeMeanwhile) return madeMeanwhile;
  const seconds = isLive ? liveSeconds(objects, uid, id) : secondsOf(files);
  return createAsset(context, uid, key, {
    filename: isLive ? `${title || 'Vorlane'}.wav` : soundOf(first!).filename,
    sourceType: SourceType.AUDIO,
    durationSec: Math.ceil(seconds),
  });
}

/** What can be played with a moment. */
export async function recordingOf(
  context: ServiceContext,
  call: ApiRequest,
  detail: MomentDetailMessage,
) {
  const file = await recordedFile(context, call.uid, detail);
  return file && withAddress(context, call, file);
}

/** Whether a device still records this, or may go on with it. */
export const isStillMade = ({ collections }: Store, uid: number, runId: string) =>
  collections.runs.find(uid, runId)?.realtimeFinalization?.state ===
  RealtimeFinalizationState.RECEIVING;

function forgetMade({ objects, collections }: Store, uid: number, momentId: bigint) {
  const folder = madeFor(uid, momentId);
  for (const { id, uri } of collections.assets.of(uid)) {
    if (uri.startsWith(folder)) collections.assets.delete(uid, id);
  }
  objects.deleteFolder(folder);
}

/** Another file has arrived: what was made of the others is too short, and the live sound may have served its time. */
export function takeRecording(store: Store, uid: number, momentId: bigint) {
  const detail = store.collections.moments.get(uid, momentId);
  forgetMade(store, uid, momentId);
  const isNeeded = isStillMade(store, uid, detail.moment!.summaryRunId);
  if (!isNeeded && !isMoreHeard(store, uid, detail)) forgetLiveSound(store.objects, uid, momentId);
  const durationSec = Math.max(detail.moment!.durationSec, secondsOf(filesOf(store, uid, detail)));
  changeMoment(store.collections, uid, momentId, { durationSec });
}

export function forgetRecording(store: Store, uid: number, momentId: bigint) {
  forgetMade(store, uid, momentId);
  forgetLiveSound(store.objects, uid, momentId);
}
