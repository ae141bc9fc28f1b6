import { MomentAssetParseStatus } from '#schema/vorlane/moment/v1/asset_pb.ts';

const toleratedSeconds = 1;

/**
 * Returns whether an uploaded file contains sound, and how long it is. Reads only a small part of most files, because
 * the client waits for the response.
 */
export async function probeAudio(path: string) {
  const { ALL_FORMATS, FilePathSource, Input, MP3 } = await import('mediabunny');
  const input = new Input({ source: new FilePathSource(path), formats: ALL_FORMATS });
  try {
    const sound = await input.getPrimaryAudioTrack().catch(() => null);
    if (!sound)
      return { durationSec: 0, parseStatus: MomentAssetParseStatus.FAILED, hasWrongLength: false };
    const statedSeconds = await input.getDurationFromMetadata();
    // An incomplete video may lack its packets. Then use the length from its metadata.
    const seconds = (await input.computeDuration()) || (statedSeconds ?? 0);
    const isWrong = statedSeconds !== null && Math.abs(statedSeconds - seconds) > toleratedSeconds;
    const hasWrongLength = isWrong && (await input.getFormat()) === MP3;
    return {
      durationSec: Math.ceil(seconds),
      parseStatus: MomentAssetParseStatus.DONE,
      /** Players would seek to the wrong places in such a file. */
      hasWrongLength,
    };
  } finally {
    input.dispose();
  }
}
