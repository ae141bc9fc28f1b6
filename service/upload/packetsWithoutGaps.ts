import type { EncodedPacket, InputAudioTrack, PacketRetrievalOptions } from 'mediabunny';

interface SoundPacket {
  packet: EncodedPacket;
  /** In seconds, like all times in this file. */
  timestamp: number;
  duration: number;
}

/** A device writes many packets per second, even in silence. A longer gap means that the device was asleep. */
const sleepSeconds = 2;

/**
 * Yields the sound of a track without the gaps that a device leaves while it is asleep. With a gap, the player would be
 * silent for that time, and the transcript would no longer match the sound.
 */
export async function* packetsWithoutGaps(
  track: InputAudioTrack,
  options?: PacketRetrievalOptions,
): AsyncGenerator<SoundPacket> {
  const { EncodedPacketSink } = await import('mediabunny');
  let sleptFor = 0;
  let usualStep = 0;
  let before: number | undefined;
  for await (const packet of new EncodedPacketSink(track).packets(undefined, undefined, options)) {
    const step = packet.timestamp - (before ?? packet.timestamp);
    if (step > sleepSeconds) sleptFor += step - usualStep;
    else if (step > 0) usualStep = step;
    before = packet.timestamp;
    // In some files, the last packet before a gap has a duration that includes the gap.
    const duration = packet.duration > sleepSeconds ? usualStep : packet.duration;
    yield { packet, timestamp: packet.timestamp - sleptFor, duration };
  }
}

/** Returns the length of the sound in a file, without the gaps in which the device was asleep. */
export async function secondsWithoutGaps(path: string): Promise<number> {
  const { ALL_FORMATS, FilePathSource, Input } = await import('mediabunny');
  const input = new Input({ source: new FilePathSource(path), formats: ALL_FORMATS });
  try {
    let end = 0;
    const track = await input.getPrimaryAudioTrack();
    if (track)
      for await (const { timestamp, duration } of packetsWithoutGaps(track, { metadataOnly: true }))
        end = timestamp + duration;
    return end;
  } finally {
    input.dispose();
  }
}
