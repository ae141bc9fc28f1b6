import { createReadStream, createWriteStream } from 'node:fs';
import { pipeline } from 'node:stream/promises';
import { setImmediate as othersTurn } from 'node:timers/promises';
import type { Input, OutputFormat } from 'mediabunny';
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

/** Makes one recording of several files that follow each other. The sound itself stays as it was encoded. */
export async function joinAudio(files: string[], mimeType: string, to: string): Promise<void> {
  const container = containers[baseMimeType(mimeType)];
  if (container) return writeAudio(files, container, to);
  // What is made of frames alone, such as MP3, goes on where it ended.
  for (const file of files)
    await pipeline(createReadStream(file), createWriteStream(to, { flags: 'a' }));
}

/** Writes the sound of these files, one behind the other, into a new one. */
export async function writeAudio(files: string[], container: Container, to: string) {
  const media = await import('mediabunny');
  const format: OutputFormat = new media[container]();
  const output = new media.Output({ format, target: new media.FilePathTarget(to) });
  const joined: InstanceType<typeof media.EncodedAudioPacketSource>[] = [];
  let endsAt = 0;
  let packets = 0;

  async function add(input: Input) {
    const track = await input.getPrimaryAudioTrack();
    if (!track?.codec) return;
    if (joined.length === 0) {
      joined.push(new media.EncodedAudioPacketSource(track.codec));
      output.addAudioTrack(joined[0]!);
      await output.start();
    }
    const decoderConfig = (await track.getDecoderConfig()) ?? undefined;
    const startsAt = endsAt;
    for await (const { packet, timestamp: heardAt, duration } of heardPackets(track)) {
      // Some browsers step back where a recording went on.
      const timestamp = Math.max(startsAt + heardAt, endsAt);
      endsAt = timestamp + duration;
      await joined[0]!.add(packet.clone({ timestamp, duration }), { decoderConfig });
      packets += 1;
      if (packets % packetsInARow === 0) await othersTurn();
    }
  }

  try {
    for (const file of files) {
      const source = new media.FilePathSource(file);
      const input = new media.Input({ source, formats: media.ALL_FORMATS });
      await add(input).finally(() => input.dispose());
    }
    await output.finalize();
  } catch (failure) {
    await output.cancel();
    throw failure;
  }
}
