import { writeFile } from 'node:fs/promises';
import { baseMimeType } from '#base/baseMimeType.ts';
import { nameWithoutExtension } from '#base/nameWithoutExtension.ts';
import { type MomentAssetMessage, SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { MomentDetailMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import type { ServiceContext } from '../controller.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Store } from '../store.ts';
import { isSeekable } from '../upload/isSeekable.ts';
import { joinAudio } from '../upload/joinAudio.ts';
import { createAsset, withAddress } from '../upload/storedFile.ts';
import { changeMoment } from './changeMoment.ts';
import {
  forgetLiveSound,
  liveSecondsWithoutGaps,
  liveSeconds,
  liveSoundFile,
} from './liveSound.ts';
import { hasLostDevice, isStillRecording } from './recordingDevice.ts';
import { isLiveSoundPlayed, playedFilesOf, secondsOf } from './recordingFiles.ts';

/**
 * Returns the folder for the files that are made from a moment's recording. They are deleted when the recording
 * changes.
 */
export const madeFilesFolder = (uid: number, momentId: bigint) => `${uid}/recordings/${momentId}/`;

/**
 * Returns the grant for files that are made from a moment (see `grants.ts`). The files are stored only if the moment
 * still exists.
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
  madeFilesFolder(uid, momentId) + [kind, ...files.map(({ id }) => id)].join('-');

/** A file that is made from a moment's recording. */
interface MadeFile {
  key: string;
  filename: string;
  mimeType: string;
  seconds: number;
  write(path: string): Promise<unknown>;
}

/** Returns the asset of a file that is made from a moment's recording. Makes the file when it is first needed. */
async function madeAsset(store: Store, uid: number, momentId: bigint, file: MadeFile) {
  const { key, filename, mimeType, seconds, write } = file;
  const find = () => store.collections.assets.with({ uri: key })[0]?.item;
  const existing = find();
  if (existing) return existing;
  await store.objects.makeOnce(key, mimeType, write, { grant: momentGrant(uid, momentId) });
  // Another request that waited for the same file may have created the asset.
  const fields = { filename, sourceType: SourceType.AUDIO, durationSec: Math.ceil(seconds) };
  return find() ?? createAsset(store, uid, key, fields);
}

/** Returns the live sound of a moment as a file, or undefined if the recording itself replaces it in the meantime. */
async function liveFile(store: Store, uid: number, detail: MomentDetailMessage) {
  const { objects, collections } = store;
  const { id, title } = detail.moment!;
  const kind = `live-${liveSecondsWithoutGaps(objects, uid, id)}`;
  try {
    return await madeAsset(store, uid, id, {
      key: keyOf(uid, id, kind, playedFilesOf(store, uid, detail)),
      filename: `${title || 'Vorlane'}.wav`,
      mimeType: 'audio/wav',
      seconds: liveSeconds(objects, uid, id),
      write: (path) => writeFile(path, liveSoundFile(objects, uid, id)),
    });
  } catch (failure) {
    const latest = collections.moments.find(uid, id);
    if (latest && isLiveSoundPlayed(store, uid, latest)) throw failure;
    return undefined;
  }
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
  try {
    return await madeAsset(store, uid, momentId, {
      key: keyOf(uid, momentId, isFilm(first) ? 'sound' : 'joined', files),
      filename,
      mimeType,
      seconds: secondsOf(files),
      write: (path) =>
        joinAudio(
          files.map(({ uri }) => objects.pathOf(uri)),
          mimeType,
          path,
        ),
    });
  } catch {
    // A player may be able to play a file that can't be read here.
    return !isFilm(first) && collections.moments.find(uid, momentId) ? first : undefined;
  }
}

/** Returns the whole recording of a moment as one file, or undefined if there is none yet. */
export async function recordedFile(
  store: Store,
  uid: number,
  detail: MomentDetailMessage,
): Promise<MomentAssetMessage | undefined> {
  const { id } = detail.moment!;
  // While a device is recording, the live sound still grows.
  const isGrowing = isStillRecording(store, uid, id) && !hasLostDevice(store, uid, id);
  if (!isGrowing && isLiveSoundPlayed(store, uid, detail)) {
    const live = await liveFile(store, uid, detail);
    if (live) return live;
  }
  // The recording may have replaced the live sound in the meantime, so read the moment again.
  const latest = store.collections.moments.find(uid, id);
  const files = latest ? playedFilesOf(store, uid, latest) : [];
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

function deleteMadeFiles({ objects, collections }: Store, uid: number, momentId: bigint) {
  const folder = madeFilesFolder(uid, momentId);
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
  deleteMadeFiles(store, uid, momentId);
  if (!isStillRecording(store, uid, momentId) && !isLiveSoundPlayed(store, uid, detail))
    forgetLiveSound(store.objects, uid, momentId);
  const durationSec = Math.max(
    detail.moment!.durationSec,
    secondsOf(playedFilesOf(store, uid, detail)),
  );
  changeMoment(store.collections, uid, momentId, { durationSec });
}

export function forgetRecording(store: Store, uid: number, momentId: bigint) {
  deleteMadeFiles(store, uid, momentId);
  forgetLiveSound(store.objects, uid, momentId);
}
