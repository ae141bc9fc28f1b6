import { baseMimeType } from '#base/baseMimeType.ts';

/**
 * Types of files that a `MediaRecorder` writes without an index. Browsers can't seek in them, or play only the
 * beginning.
 */
const written = ['audio/webm', 'audio/mp4'];

/** Returns the recording with an index, or the file itself if it needs none or the conversion fails. */
export async function makeSeekable(file: Blob): Promise<Blob> {
  if (!written.includes(baseMimeType(file.type))) return file;
  const worker = new Worker(new URL('./indexWorker.ts', import.meta.url), { type: 'module' });
  const indexed = await new Promise<Blob | undefined>((resolve) => {
    worker.onmessage = ({ data }: MessageEvent<Blob | undefined>) => resolve(data);
    worker.onerror = () => resolve(undefined);
    worker.postMessage(file);
  });
  worker.terminate();
  return indexed ?? file;
}
