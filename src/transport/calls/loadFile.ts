import { plainHttpClient } from './clients.ts';

/** Files may be large, and the network slow. */
const timeout = 9 * 60_000;

/** Fetches a file from where the service says that it lies. */
export async function loadFile(url: string, signal?: AbortSignal): Promise<Blob> {
  const { data } = await plainHttpClient.get<ArrayBuffer>(url, {
    responseType: 'arraybuffer',
    signal,
    timeout,
  });
  return new Blob([data]);
}
