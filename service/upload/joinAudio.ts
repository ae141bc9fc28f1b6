import { setImmediate as othersTurn } from 'node:timers/promises';
import type { OutputFormat } from 'mediabunny';
import { baseMimeType } from '#base/baseMimeType.ts';
import { heardPackets } from './heardPackets.ts';

type Container = `${'Mp3' | 'Mp4' | 'Wav' | 'WebM'}OutputFormat`;

/** The containers whose files have a beginning of their own, so that one behind the other is not one recording. */
const containers: Record<string, Container> = {
  'audio/mp4': 'Mp4OutputFormat',
  'audio/wav': 'WavOutputFormat',
  'audio/webm': 'WebMOutputFormat',
  'audio/x-m4a': 'Mp4OutputFormat',
};

/** An hour has up to 180,000: meanwhile the service answers others. */
const packetsInARow = 1000;

/** Makes one recording of several that follow each other. The sound itself stays as it was encoded. */
export async function joinAudio(files: Uint8Array[], mimeType: string): Promise<Uint8Array> {
  const container = containers[baseMimeType(mimeType)];
  // What is made of frames alone, such as MP3, goes on where it ended.
  return container ? writeAudio(files, container) : Buffer.concat(files);
}

/** Writes the sound of these files, one behind the other, into a new one. */
export async function writeAudio(files: Uint8Array[], container: Container): Promise<Uint8Array> {
  const media = await import('mediabunny');
  const format: OutputFormat = new media[container]();
  const output = new media.Output({ format, target: new media.BufferTarget() });
  let joined: InstanceType<typeof media.EncodedAudioPacketSource> | undefined;
  let endsAt = 0;
  let packets = 0;
  for (const file of files) {
    const source = new media.BufferSource(file);
    const track = await new media.Input({
      source,
      formats: media.ALL_FORMATS,
    }).getPrimaryAudioTrack();
    if (!track?.codec) continue;
    if (!joined) {
      joined = new media.EncodedAudioPacketSource(track.codec);
      output.addAudioTrack(joined);
      await output.start();
    }
    const decoderConfig = (await track.getDecoderConfig()) ?? undefined;
    const startsAt = endsAt;
    for await (const { packet, timestamp: heardAt, duration } of heardPackets(track)) {
      // Some browsers step back where a recording went on.
      const timestamp = Math.max(startsAt + heardAt, endsAt);
      endsAt = timestamp + duration;
      await joined.add(packet.clone({ timestamp, duration }), { decoderConfig });
      packets += 1;
      if (packets % packetsInARow === 0) await othersTurn();
    }
  }
  await output.finalize();
  return new Uint8Array(output.target.buffer!);
}
