import { baseMimeType } from '#base/baseMimeType.ts';

/** What browsers write as they hear it, without an index. They cannot jump in it, or play only its beginning. */
const written = ['audio/webm', 'audio/mp4'];

/** Gives the file as it is if need be. */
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
