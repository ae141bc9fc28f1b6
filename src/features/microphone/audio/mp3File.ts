import { baseMimeType } from '#base/baseMimeType.ts';
import { createAudioContext } from './context.ts';
import { withExtension } from './fileNames.ts';
import { encodeMp3, encodePcmMp3, nearestMp3SampleRate } from './mp3.ts';
import { readPcmWav, readSamples } from './wav.ts';

/**
 * Size of the largest file that is converted, about an hour of speech. Decoding a larger file would need too much
 * memory.
 */
const decodableSize = 32 * 1024 * 1024;

async function decodeAudioFile(audio: Blob, signal?: AbortSignal): Promise<AudioBuffer> {
  if (audio.size > decodableSize) throw new Error('This recording is too long to be converted');
  const context = createAudioContext();
  if (!context) throw new Error('This browser cannot convert recordings to MP3');
  try {
    const bytes = await audio.arrayBuffer();
    signal?.throwIfAborted();
    const decoded = await context.decodeAudioData(bytes);
    signal?.throwIfAborted();
    return decoded;
  } finally {
    if (context.state !== 'closed') context.close().catch(() => undefined);
  }
}

async function convertToMp3(audio: Blob, signal?: AbortSignal): Promise<Blob> {
  const wav = await readPcmWav(audio);
  // A WAV file of this client can be read in small steps, so its length doesn't matter.
  if (wav && nearestMp3SampleRate(wav.sampleRate) === wav.sampleRate)
    return encodePcmMp3(readSamples(wav.pcm), wav.sampleRate, signal);
  const decoded = await decodeAudioFile(audio, signal);
  const channels = Array.from({ length: decoded.numberOfChannels }, (_, channel) =>
    decoded.getChannelData(channel),
  );
  return encodeMp3(channels, decoded.sampleRate, signal);
}

/**
 * Converts a recording to an MP3 file. Throws if the browser can't decode the recording, or if the signal is aborted.
 */
export async function convertToMp3File(
  audio: Blob,
  name: string,
  signal?: AbortSignal,
): Promise<File> {
  signal?.throwIfAborted();
  const isMp3 = baseMimeType(audio.type) === 'audio/mpeg';
  const mp3 = isMp3 ? audio : await convertToMp3(audio, signal);
  return new File([mp3], withExtension(name, 'mp3'), { type: 'audio/mpeg' });
}
