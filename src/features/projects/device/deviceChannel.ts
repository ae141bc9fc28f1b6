import { getProjectsBridge } from './projectsBridge.ts';

/** Lets the service reach the project folders of this desktop. A browser has none, and loads nothing for them. */
export function startDeviceChannel(): () => void {
  const stopped = new AbortController();
  if (getProjectsBridge())
    void import('./serveFolders.ts').then(({ serveFolders }) => serveFolders(stopped.signal));
  return () => stopped.abort();
}
