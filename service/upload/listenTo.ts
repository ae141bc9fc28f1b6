import { MomentAssetParseStatus } from '#schema/vorlane/moment/v1/asset_pb.ts';

/** Finds out whether there is something to hear in a file, and how long it is, in whole seconds. */
export async function listenTo(file: Uint8Array) {
  const { ALL_FORMATS, BufferSource, Input } = await import('mediabunny');
  const input = new Input({ source: new BufferSource(file), formats: ALL_FORMATS });
  const seconds = await input.getPrimaryAudioTrack().then(
    (sound) => (sound ? input.computeDuration() : 0),
    () => 0,
  );
  const { DONE, FAILED } = MomentAssetParseStatus;
  return { durationSec: Math.ceil(seconds), parseStatus: seconds > 0 ? DONE : FAILED };
}
