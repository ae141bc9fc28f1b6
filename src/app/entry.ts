import { loadWithChunkReload } from '#base/chunkReload.ts';
import '#i18n/languages.ts';
import { hasRestorableSession } from '#transport/session/tokens.ts';
import { isSupportedBrowser } from './browserSupport.ts';
import { toAppPath } from '#routing/paths.ts';

/** Shows the notice of the boot page, which has its own texts. */
function showLoadFailure(failure: unknown): void {
  console.error('[start] the application could not be loaded', failure);
  document.getElementById('load-failure')!.hidden = false;
}

/** Takes the old "/v2" away from the address. False when the page must load anew for it. */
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
    // Gets ready while the rest is on its way.
    void import('react-dom/client').catch(() => {});
    // The application would ask for its frame only once it runs. It also deals with a failure.
    if (hasRestorableSession()) {
      import('#shell/frame/Layout.tsx').catch(() => {});
      // The session is taken up with what they tell.
      import('#base/newestTurn.ts').catch(() => {});
      import('#transport/session/textsOnDisk.ts').catch(() => {});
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
