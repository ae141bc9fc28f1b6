import {
  ALL_FORMATS,
  BufferSource,
  BufferTarget,
  EncodedAudioPacketSource,
  EncodedPacket,
  EncodedPacketSink,
  Input,
  Mp4OutputFormat,
  Output,
  type OutputFormat,
  WebMOutputFormat,
} from 'mediabunny';

const packetSeconds = 0.02;

/** Returns a recording whose first sound has a negative timestamp. */
export const earlyRecordingWith = (sounds: number[]) =>
  recordingWith(sounds, new Mp4OutputFormat(), -packetSeconds / 2);

/** Returns a recording for tests. Each number stands for a sound, and `soundsIn` reads the numbers back. */
export async function recordingWith(
  sounds: number[],
  format: OutputFormat = new WebMOutputFormat(),
  startsAt = 0,
  /** For how many seconds the device was asleep before the last sound. */
  sleep = 0,
) {
  const output = new Output({ format, target: new BufferTarget() });
  const track = new EncodedAudioPacketSource('opus');
  output.addAudioTrack(track);
  await output.start();
  const decoderConfig = { codec: 'opus', numberOfChannels: 1, sampleRate: 48_000 };
  for (const [index, sound] of sounds.entries()) {
    const data = Uint8Array.of(0xf8, 0xff, sound);
    const slept = index === sounds.length - 1 ? sleep : 0;
    const at = startsAt + index * packetSeconds + slept;
    const packet = new EncodedPacket(data, 'key', at, packetSeconds);
    await track.add(packet, { decoderConfig });
  }
  await output.finalize();
  return new Uint8Array(output.target.buffer!);
}

/** Returns the sounds in a file, each with the time at which it is played, in hundredths of a second. */
export async function soundsIn(file: Uint8Array) {
  const input = new Input({ source: new BufferSource(file), formats: ALL_FORMATS });
  const sounds: [sound: number, at: number][] = [];
  for await (const packet of new EncodedPacketSink(
    (await input.getPrimaryAudioTrack())!,
  ).packets()) {
    sounds.push([packet.data[2]!, Math.round(packet.timestamp * 100)]);
  }
  return sounds;
}
