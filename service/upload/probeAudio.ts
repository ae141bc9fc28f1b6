import { MomentAssetParseStatus } from '#schema/vorlane/moment/v1/asset_pb.ts';

const toleratedSeconds = 1;

/**
 * Finds out whether there is something to hear in a file that was recorded elsewhere, and how long it is. Of most files
 * that takes only a glance, so that it is not read whole: the client waits for the answer.
 */
export async function probeAudio(path: string) {
  const { ALL_FORMATS, FilePathSource, Input, MP3 } = await import('mediabunny');
  const input = new Input({ source: new FilePathSource(path), formats: ALL_FORMATS });
  try {
    const sound = await input.getPrimaryAudioTrack().catch(() => null);
    if (!sound)
      return { durationSec: 0, parseStatus: MomentAssetParseStatus.FAILED, misleads: false };
    const told = await input.getDurationFromMetadata();
    // Of a film that was broken off only its index is sure to be there.
    const seconds = (await input.computeDuration()) || (told ?? 0);
    const isTrue = told === null || Math.abs(told - seconds) <= toleratedSeconds;
    const misleads = !isTrue && (await input.getFormat()) === MP3;
    return {
      durationSec: Math.ceil(seconds),
      parseStatus: MomentAssetParseStatus.DONE,
      /** It tells a wrong length: players would jump to the wrong places. */
      misleads,
    };
  } finally {
    input.dispose();
  }
}
