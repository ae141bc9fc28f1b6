import { repeatable } from '#base/repeatable.ts';
import { pendingLinkPaths } from './appLinks.ts';
import { addHostListener } from './listeners.ts';
import { getMobilePlugin } from './mobile.ts';

const mostPaths = 8;

/** Whether this is a path of this site. Browsers read a path such as `//other.example` as another site. */
const isSafePath = (path: unknown): path is string =>
  typeof path === 'string' &&
  path.length <= 4096 &&
  /^\/(?!\/)/.test(path) &&
  // oxlint-disable-next-line no-control-regex -- these are the ones to refuse
  !/[\\\u0000-\u001f]/.test(path);

/** Calls `open` with the path of each link that the user opens on the phone. Returns a function that stops this. */
export function installNativeAppLinks(open: (path: string) => void): () => void {
  const control = getMobilePlugin('AppControl', ['takePendingLinks', 'addListener']);
  if (!control) return () => undefined;

  let installed = true;
  const takeLinks = repeatable(async () => {
    if (!installed) return;
    try {
      const paths = pendingLinkPaths(await control.takePendingLinks());
      if (!installed) return;
      for (const path of paths.slice(0, mostPaths)) if (isSafePath(path)) open(path);
    } catch {
      // The shell keeps the links, and will fire the event again.
    }
  });

  const { added, remove } = addHostListener(control, 'appLinkPending', () => void takeLinks());
  added.then(takeLinks).catch(() => undefined);
  return () => {
    installed = false;
    remove();
  };
}
