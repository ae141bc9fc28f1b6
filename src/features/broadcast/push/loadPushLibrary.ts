import { parseUrl } from '#base/parseUrl.ts';
import { isLoopback } from '#base/secureAddress.ts';
import { singleFlight } from '#base/singleFlight.ts';
import type { ConferenceCdnEndpoint } from '#models/conferences/mediaAccess.ts';
import { PushUnsupportedError } from '../mediaErrors.ts';
import type { PushLibrary } from './pushClient.ts';

const { VITE_PUSH_SCRIPT_URL: script, VITE_PUSH_SCRIPT_INTEGRITY: integrity } = import.meta.env;

/** Returns the global object that the script of the streaming service creates. */
const findLibrary = () => (globalThis as { livePushLibrary?: PushLibrary }).livePushLibrary;

/**
 * Loads the script of the streaming service. The browser refuses a script whose hash differs from the one in the build.
 */
const loadScript = singleFlight(
  () =>
    new Promise<void>((resolve, reject) => {
      const element = document.createElement('script');
      Object.assign(element, { src: script, integrity, crossOrigin: 'anonymous' });
      element.onload = () => resolve();
      element.onerror = () => {
        element.remove();
        reject(new Error('The push client did not load'));
      };
      document.head.append(element);
    }),
);

/** Returns our own client for a service on this machine, otherwise the library of the streaming service. */
export async function loadPushLibrary(
  endpoints: readonly ConferenceCdnEndpoint[],
): Promise<PushLibrary> {
  const isLocal = endpoints.some(({ url }) => isLoopback(parseUrl(url)?.hostname ?? ''));
  if (isLocal) return (await import('./local/localPushLibrary.ts')).localPushLibrary;
  if (!script || !integrity) throw new PushUnsupportedError();
  if (!findLibrary()) await loadScript();
  const library = findLibrary();
  if (!library) throw new PushUnsupportedError();
  return library;
}
