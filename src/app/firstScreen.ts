import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { readThemePreferences } from '#features/skins/themes/preferences.ts';
import { loadStyles } from '#features/skins/themes/styleLoading.ts';
import { getTheme } from '#features/skins/themes/themes.ts';
import { firstTexts } from '#i18n/languages.ts';
import { pageAt, preloadPage } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { ApplicationFrame } from './ApplicationFrame.ts';
import { isTranscriptWindow } from './platform.ts';
import { renderAppRoot, renderTranscriptWindowRoot } from './root.tsx';
import { appRouter } from './router.ts';

/** After this time, the first screen is shown even if parts of it are still loading. */
const longestWaitMs = 3000;

/** Loads the page of the current address, and the frame around it. */
async function preloadFirstPage(): Promise<void> {
  const { authed, bootstrapping } = useAuthStore.getState();
  const { pathname } = appRouter.state.location;
  const { frame, signedIn } = pageAt(pathname) ?? {};
  const inApp = frame === 'app';
  if ((inApp || signedIn) && !authed && !bootstrapping) return preloadPage(appRoutes.login);
  // Ignore errors here: the page is loaded again when it is rendered, and errors are shown then.
  await Promise.allSettled([preloadPage(pathname), inApp && ApplicationFrame.preload()]);
}

const preloadLook = () => loadStyles(getTheme(readThemePreferences().theme).styles);

/** Renders the first screen once its texts, page and styles have loaded, so that the user sees no spinner. */
export async function showFirstScreen(): Promise<void> {
  const page = isTranscriptWindow ? [] : [preloadFirstPage(), preloadLook()];
  await Promise.all([firstTexts, withSoftTimeout(Promise.all(page), longestWaitMs)]);
  if (isTranscriptWindow) await renderTranscriptWindowRoot();
  else renderAppRoot();
}
