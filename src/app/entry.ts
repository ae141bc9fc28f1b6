import { loadWithChunkReload } from '#base/chunkReload.ts';
import '#i18n/languages.ts';
import { toAppPath } from '#routing/paths.ts';
import { hasRestorableSession } from '#transport/session/tokens.ts';
import { isSupportedBrowser } from './browserSupport.ts';

/** Shows the error message that is part of `index.html`, because the texts of the client may not have loaded. */
function showLoadFailure(failure: unknown): void {
  console.error('[start] the application could not be loaded', failure);
  document.getElementById('load-failure')!.hidden = false;
}

/** Removes the old prefix "/v2" from the address. Returns false if the page reloads for this. */
function leaveOldAddress(): boolean {
  const { pathname, search, hash } = location;
  const path = toAppPath(pathname);
  if (path === pathname) return true;
  try {
    history.replaceState(history.state, '', path + search + hash);
    return true;
  } catch {
    location.replace(path + search + hash);
    return false;
  }
}

async function start(): Promise<void> {
  try {
    const application = loadWithChunkReload('app', () => import('./main.ts'));
    // Load React in parallel with the application.
    void import('react-dom/client').catch(() => {});
    // Load the frame and the request for the account in parallel with the application. Errors are handled when the
    // application loads these files itself.
    if (hasRestorableSession()) {
      import('#features/account/calls.ts').catch(() => {});
      import('#shell/frame/Layout.tsx').catch(() => {});
    }
    const { startApplication } = await application;
    await startApplication();
  } catch (failure) {
    showLoadFailure(failure);
  }
}

const root = document.documentElement;
if (!isSupportedBrowser()) {
  root.dataset.unsupportedBrowser = '';
} else {
  root.dataset.uiEntry = '2';
  if (leaveOldAddress()) void start();
}
