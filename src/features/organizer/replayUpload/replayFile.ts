import {
  type ConferenceReplayManifest,
  keptReplayChunks,
  stagedReplayParts,
} from './stagedReplays.ts';

const megabyte = 1024 * 1024;

/** Stands before each group of pictures. What comes before the first one says how to read them all. */
const webmGroup = [0x1f, 0x43, 0xb6, 0x75];
const mp4Group = [...'moof'].map((letter) => letter.charCodeAt(0));
/** In bytes. In MP4, the length of a group comes first. */
const lengthField = 4;

/** Where the first whole group begins; the end where there is none. */
async function placeOfGroup(video: Blob, mimeType: string): Promise<number> {
  const isMp4 = mimeType.startsWith('video/mp4');
  const mark = isMp4 ? mp4Group : webmGroup;
  for (let start = 0; start < video.size; start += megabyte) {
    const part = video.slice(start, start + megabyte + mark.length - 1);
    const bytes = new Uint8Array(await part.arrayBuffer());
    const place = bytes.findIndex((_, at) =>
      mark.every((byte, offset) => bytes[at + offset] === byte),
    );
    if (place >= 0) return start + place - (isMp4 ? lengthField : 0);
  }
  return video.size;
}

/** What every player needs of a video before its first picture. */
export const readBeginning = async (video: Blob, mimeType: string): Promise<ArrayBuffer> =>
  video.slice(0, await placeOfGroup(video, mimeType)).arrayBuffer();

/** What this device still has of a video. */
export async function readReplayRest(uploadId: string): Promise<Blob> {
  const parts = await stagedReplayParts(uploadId);
  const pieces = [...parts, ...(await keptReplayChunks(uploadId))];
  return new Blob(pieces.map(({ blob }) => blob));
}

/** The end of a video whose beginning is kept, from its first whole group of pictures. */
export const playableRest = async (
  beginning: ArrayBuffer,
  rest: Blob,
  mimeType: string,
): Promise<BlobPart[]> => [beginning, rest.slice(await placeOfGroup(rest, mimeType))];

/** What this device still has as a video that plays, also where its first minutes were sent. */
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
