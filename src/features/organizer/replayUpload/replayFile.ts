import {
  type ConferenceReplayManifest,
  keptReplayChunks,
  stagedReplayParts,
} from './stagedReplays.ts';

const megabyte = 1024 * 1024;

/**
 * The bytes that mark the beginning of each group of pictures. The data before the first group describes how to decode
 * the video.
 */
const webmGroup = [0x1f, 0x43, 0xb6, 0x75];
const mp4Group = [...'moof'].map((letter) => letter.charCodeAt(0));
/** In MP4, the length of a group precedes its mark. */
const lengthFieldBytes = 4;

/** Returns the position of the first complete group of pictures, or the size of the video if there is none. */
async function placeOfGroup(video: Blob, mimeType: string): Promise<number> {
  const isMp4 = mimeType.startsWith('video/mp4');
  const mark = isMp4 ? mp4Group : webmGroup;
  for (let start = 0; start < video.size; start += megabyte) {
    const part = video.slice(start, start + megabyte + mark.length - 1);
    const bytes = new Uint8Array(await part.arrayBuffer());
    const index = bytes.findIndex((_, at) =>
      mark.every((byte, offset) => bytes[at + offset] === byte),
    );
    if (index >= 0) return start + index - (isMp4 ? lengthFieldBytes : 0);
  }
  return video.size;
}

/** Returns the data before the first group of pictures, which players need to decode the video. */
export const readBeginning = async (video: Blob, mimeType: string): Promise<ArrayBuffer> =>
  video.slice(0, await placeOfGroup(video, mimeType)).arrayBuffer();

/** Returns the part of a video that is still on this device. */
export async function readReplayRest(uploadId: string): Promise<Blob> {
  const parts = await stagedReplayParts(uploadId);
  const pieces = [...parts, ...(await keptReplayChunks(uploadId))];
  return new Blob(pieces.map(({ blob }) => blob));
}

/**
 * Joins the beginning and the rest of a video, so that players can open it. Leaves out the incomplete group of pictures
 * with which the rest starts.
 */
export const playableRest = async (
  beginning: ArrayBuffer,
  rest: Blob,
  mimeType: string,
): Promise<BlobPart[]> => [beginning, rest.slice(await placeOfGroup(rest, mimeType))];

/**
 * Returns the part of a video that is still on this device as a playable file, even if the beginning has already been
 * uploaded.
 */
export async function readReplayFile({
  replayUploadId,
  filename,
  mimeType: type,
  beginning,
}: ConferenceReplayManifest): Promise<File> {
  const rest = await readReplayRest(replayUploadId);
  const video = beginning ? await playableRest(beginning, rest, type) : [rest];
  return new File(video, filename, { type });
}
