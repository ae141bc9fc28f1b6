import { MomentAssetParseStatus } from '#schema/vorlane/moment/v1/asset_pb.ts';

/**
 * Returns whether an uploaded file contains sound, and how long it is. Reads only a small part of most files, because
 * the client waits for the response.
 */
export async function probeAudio(path: string) {
  const { ALL_FORMATS, FilePathSource, Input } = await import('mediabunny');
  const input = new Input({ source: new FilePathSource(path), formats: ALL_FORMATS });
  try {
    const sound = await input.getPrimaryAudioTrack().catch(() => null);
    if (!sound) return { durationSec: 0, parseStatus: MomentAssetParseStatus.FAILED };
    // An incomplete video may lack its packets. Then use the length from its metadata.
    const seconds = (await input.computeDuration()) || (await input.getDurationFromMetadata());
    return { durationSec: Math.ceil(seconds ?? 0), parseStatus: MomentAssetParseStatus.DONE };
  } finally {
    input.dispose();
  }
}
