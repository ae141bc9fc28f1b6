import { createReadStream, createWriteStream } from 'node:fs';
import { pipeline } from 'node:stream/promises';
import { setImmediate as handleRequests } from 'node:timers/promises';
import type { Input, OutputFormat } from 'mediabunny';
import { baseMimeType } from '#base/baseMimeType.ts';
import { packetsWithoutGaps } from './packetsWithoutGaps.ts';

type Container = `${'Mp3' | 'Mp4' | 'Wav' | 'WebM'}OutputFormat`;

/** Formats with a header at the beginning of each file. Such files can't be joined by appending one to the other. */
const containers: Record<string, Container> = {
  'audio/mp4': 'Mp4OutputFormat',
  'audio/wav': 'WavOutputFormat',
  'audio/webm': 'WebMOutputFormat',
  'audio/x-m4a': 'Mp4OutputFormat',
};

/** Joining a long recording takes a while, so the service handles other requests after this number of packets. */
const packetsInARow = 1000;

/** Joins several files to one recording, without encoding the sound again. */
export async function joinAudio(files: string[], mimeType: string, to: string): Promise<void> {
  const container = containers[baseMimeType(mimeType)];
  if (container) return writeAudio(files, container, to);
  // Files without a header, such as MP3, can be appended to each other.
  for (const file of files)
    await pipeline(createReadStream(file), createWriteStream(to, { flags: 'a' }));
}

/** Writes the sound of several files to a new file, one after the other. */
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
    for await (const { packet, timestamp: heardAt, duration } of packetsWithoutGaps(track)) {
      // In recordings of some browsers, the time jumps back where the recording continues after a pause.
      const timestamp = Math.max(startsAt + heardAt, endsAt);
      endsAt = timestamp + duration;
      await joined[0]!.add(packet.clone({ timestamp, duration }), { decoderConfig });
      packets += 1;
      if (packets % packetsInARow === 0) await handleRequests();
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
