import { getProjectsBridge } from './projectsBridge.ts';

/**
 * Lets the assistant use the project folders on this computer. Does nothing in a browser, which has no access to
 * folders. Returns a function that ends the connection.
 */
export function startDeviceChannel(): () => void {
  const stopped = new AbortController();
  if (getProjectsBridge())
    void import('./serveFolders.ts').then(({ serveFolders }) => serveFolders(stopped.signal));
  return () => stopped.abort();
}
