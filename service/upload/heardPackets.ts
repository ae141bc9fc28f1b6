import type { EncodedPacket, InputAudioTrack, PacketRetrievalOptions } from 'mediabunny';

interface HeardPacket {
  packet: EncodedPacket;
  /** In seconds, like all times here. */
  timestamp: number;
  duration: number;
}

/** Whoever hears writes something many times a second, also while all are silent. */
const sleepSeconds = 2;

/**
 * The sound of a track as it was heard. A device that slept in the middle of a recording leaves a hole there: a player
 * would be silent for as long, and all words after it would stand in the wrong place.
 */
export async function* heardPackets(
  track: InputAudioTrack,
  options?: PacketRetrievalOptions,
): AsyncGenerator<HeardPacket> {
  const { EncodedPacketSink } = await import('mediabunny');
  let sleptFor = 0;
  let usualStep = 0;
  let before: number | undefined;
  for await (const packet of new EncodedPacketSink(track).packets(undefined, undefined, options)) {
    const step = packet.timestamp - (before ?? packet.timestamp);
    if (step > sleepSeconds) sleptFor += step - usualStep;
    else if (step > 0) usualStep = step;
    before = packet.timestamp;
    // Of the last one before a hole some files say that it fills it.
    const duration = packet.duration > sleepSeconds ? usualStep : packet.duration;
    yield { packet, timestamp: packet.timestamp - sleptFor, duration };
  }
}

/** How long the sound of a file is. */
export async function heardSeconds(path: string): Promise<number> {
  const { ALL_FORMATS, FilePathSource, Input } = await import('mediabunny');
  const input = new Input({ source: new FilePathSource(path), formats: ALL_FORMATS });
  try {
    let end = 0;
    const track = await input.getPrimaryAudioTrack();
    if (track)
      for await (const { timestamp, duration } of heardPackets(track, { metadataOnly: true }))
        end = timestamp + duration;
    return end;
  } finally {
    input.dispose();
  }
}
