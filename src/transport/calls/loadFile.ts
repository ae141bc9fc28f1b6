import { plainHttpClient } from './clients.ts';

/** Long enough for a large file in a slow network. */
const timeoutMs = 9 * 60_000;

/** Downloads a file from a URL that the service has returned. */
export async function loadFile(url: string, signal?: AbortSignal): Promise<Blob> {
  const { data } = await plainHttpClient.get<ArrayBuffer>(url, {
    responseType: 'arraybuffer',
    signal,
    timeoutMs,
  });
  return new Blob([data]);
}
