import { MomentAssetParseStatus } from '#schema/vorlane/moment/v1/asset_pb.ts';

const toleratedSeconds = 1;

/**
 * Returns whether there is sound in an uploaded file, and how long it is. For most formats, reads only a small part of
 * the file, because the client is waiting for the response.
 */
export async function probeAudio(path: string) {
  const { ALL_FORMATS, FilePathSource, Input, MP3 } = await import('mediabunny');
  const input = new Input({ source: new FilePathSource(path), formats: ALL_FORMATS });
  try {
    const sound = await input.getPrimaryAudioTrack().catch(() => null);
    if (!sound)
      return { durationSec: 0, parseStatus: MomentAssetParseStatus.FAILED, misleads: false };
    const told = await input.getDurationFromMetadata();
    // If a video was cut off, its packets may be missing, and only its index tells the length.
    const seconds = (await input.computeDuration()) || (told ?? 0);
    const isTrue = told === null || Math.abs(told - seconds) <= toleratedSeconds;
    const misleads = !isTrue && (await input.getFormat()) === MP3;
    return {
      durationSec: Math.ceil(seconds),
      parseStatus: MomentAssetParseStatus.DONE,
      /** Set when the file contains a wrong length, so that players would seek to the wrong places. */
      misleads,
    };
  } finally {
    input.dispose();
  }
}
