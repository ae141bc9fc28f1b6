/** Browsers write WebM as they hear it, without an index, and then cannot jump in it. Gives the file as it is if need be. */
export async function withIndex(file: Blob): Promise<Blob> {
  if (!file.type.startsWith('audio/webm')) return file;
  const worker = new Worker(new URL('./indexWorker.ts', import.meta.url), { type: 'module' });
  const indexed = await new Promise<Blob | undefined>((resolve) => {
    worker.onmessage = ({ data }: MessageEvent<Blob | undefined>) => resolve(data);
    worker.onerror = () => resolve(undefined);
    worker.postMessage(file);
  });
  worker.terminate();
  return indexed ?? file;
}
