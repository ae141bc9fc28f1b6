import { encodePcmWav } from '#features/microphone/audio/wav.ts';
import { MAX_DIRECT_UPLOAD_BYTES } from '#models/assets/uploadErrors.ts';

/** Returns a second of sound, in a file that claims to last two hours and to be too large for a single upload. */
export async function longRawSound(): Promise<File> {
  const size = MAX_DIRECT_UPLOAD_BYTES + 2;
  const wav = await encodePcmWav([new Int16Array(16_000).fill(9)], 16_000).arrayBuffer();
  new DataView(wav).setUint32(4, size - 8, true);
  new DataView(wav).setUint32(40, size - 44, true);
  const file = new File([wav], 'raw.wav', { type: 'audio/wav' });
  return Object.defineProperty(file, 'size', { value: size });
}
