import { encodePcmWav } from '#features/microphone/audio/wav.ts';
import { MAX_DIRECT_UPLOAD_BYTES } from '#models/assets/uploadErrors.ts';

/** A second of sound, in a file that says that it is two hours long and too large to be sent whole. */
export async function longRawSound(): Promise<File> {
  const size = MAX_DIRECT_UPLOAD_BYTES + 2;
  const wav = await encodePcmWav([new Int16Array(16_000).fill(9)], 16_000).arrayBuffer();
  new DataView(wav).setUint32(4, size - 8, true);
  new DataView(wav).setUint32(40, size - 44, true);
  const file = new File([wav], 'raw.wav', { type: 'audio/wav' });
  return Object.defineProperty(file, 'size', { value: size });
}
