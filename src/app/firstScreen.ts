import { isValidElement } from 'react';
import { readUi2Preferences } from '#features/skins/ui2/preferences.ts';
import { loadStyles } from '#features/skins/ui2/styleLoading.ts';
import { getUi2Theme } from '#features/skins/ui2/themes.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { firstTexts } from '#texts/languages.ts';
import { ApplicationFrame } from './ApplicationFrame.ts';
import { RequireSignIn } from './guards.tsx';
import { preloadPages } from '#ui/page/lazyPage.tsx';
import { LoginPage } from './pages.ts';
import { isTranscriptWindow } from './platform.ts';
import { renderAppRoot, renderTranscriptWindowRoot } from './root.tsx';
import { appRouter } from './router.ts';

/** However slow the network is, something shows after this time. */
const longestWait = 3000;

/** Loads the page that the first address will show, and the frame around it. */
async function preloadFirstPage(): Promise<void> {
  const { authed, bootstrapping } = useAuthStore.getState();
  const loads: Promise<unknown>[] = [];
  for (const { route } of appRouter.state.matches) {
    const guarded = isValidElement(route.element) && route.element.type === RequireSignIn;
    if (guarded && !authed && !bootstrapping) {
      loads.push(LoginPage.preload());
      break;
    }
    if (route.handle?.shell === 'app') loads.push(ApplicationFrame.preload());
    loads.push(preloadPages(route.element));
  }
  // What fails here fails again when the page is shown, and is dealt with there.
  await Promise.allSettled(loads);
}

const preloadLook = () => loadStyles(getUi2Theme(readUi2Preferences().theme).styles);

const ready = (...work: Promise<unknown>[]) =>
  Promise.race([Promise.all(work), new Promise((resolve) => setTimeout(resolve, longestWait))]);

/** Shows the first screen whole, without a spinner in between. */
export async function showFirstScreen(): Promise<void> {
  if (isTranscriptWindow) {
    await ready(firstTexts);
    await renderTranscriptWindowRoot();
    return;
  }
  await ready(firstTexts, preloadFirstPage(), preloadLook());
  renderAppRoot();
}
