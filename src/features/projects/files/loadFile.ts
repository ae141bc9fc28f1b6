import { plainHttpClient } from '#transport/calls/clients.ts';

/** Fetches a file from where the service says that it lies. */
export async function loadFile(url: string, signal?: AbortSignal): Promise<Blob> {
  const { data } = await plainHttpClient.get<ArrayBuffer>(url, {
    responseType: 'arraybuffer',
    signal,
  });
  return new Blob([data]);
}
