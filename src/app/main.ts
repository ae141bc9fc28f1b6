import { getDesktopHost } from '#shell/hosts/desktop/host.ts';
import { isDesktopRuntime } from '#shell/hosts/desktop/runtime.ts';
import { isDesktopHost, isNativeShell } from '#shell/hosts/facts.ts';
import { getMobilePlatform } from '#shell/hosts/mobile.ts';
import { buildConfig } from '#transport/http/buildConfig.ts';
import { registerHooks } from '#transport/http/hooks.ts';
import { useAuthStore } from '#transport/session/authStore.ts';
import { runAcquisition } from '#transport/telemetry/acquisition.ts';
import { isChromiumBrowser } from '#ui/glass/browser.ts';
import { currentLanguage, currentLocale, firstTexts, followLanguage } from '#ui/i18n/languages.ts';
import { t } from '#ui/i18n/texts.ts';
import { observeIconSwaps } from '#ui/motion/iconSwaps.ts';
import { observeTabSlides } from '#ui/motion/tabSlides.ts';
import { preloadFirstPage } from './firstPage.ts';
import { openAppPath } from './navigation.ts';
import { normalizeAppPath } from './paths.ts';
import { renderAppRoot, renderTranscriptWindowRoot } from './root.tsx';
import { appRouter } from './router.ts';
import { signOutToLogin } from './signOut.ts';

const root = document.documentElement;
const inShellBuild = buildConfig.target === 'shell';
const windowId = getDesktopHost()?.windowId ?? 'main';
const isTranscriptWindow = windowId === 'transcript';

/** What the style sheet must know about the place where it is drawn. */
function markPlatform(): void {
  const android = inShellBuild || /android/i.test(navigator.userAgent);
  root.dataset.platform = android ? 'android' : 'web';
  if (inShellBuild && getMobilePlatform() === 'ios') root.dataset.vorlaneIosWebview = '';
  if (!isChromiumBrowser()) root.dataset.backdropUrl = 'none';
}

async function startDesktopBridge(): Promise<void> {
  const { startDesktopSessionBridge } = await import('#shell/desktop/startSessionBridge.ts');
  await startDesktopSessionBridge({
    navigate: openAppPath,
    subscribeRoute(report) {
      const reportPath = () => report(normalizeAppPath(appRouter.state.location.pathname));
      reportPath();
      return appRouter.subscribe(reportPath);
    },
  });
}

async function startSession(): Promise<void> {
  if (isTranscriptWindow) return;
  if (isDesktopHost() && windowId === 'main') {
    await startDesktopBridge().catch((failure: unknown) => {
      console.error('[start] the desktop shell could not be linked', failure);
    });
  }
  await useAuthStore.getState().bootstrap();
}

async function openAppLinks(): Promise<void> {
  const { installNativeAppLinks } = await import('#shell/hosts/nativeAppLinks.ts');
  installNativeAppLinks((path) => {
    const { pathname, search } = appRouter.state.location;
    if (path !== pathname + search) openAppPath(path);
  });
}

function reportCleanStart(): void {
  requestAnimationFrame(() =>
    requestAnimationFrame(() => {
      void import('#shell/updates/webBundle.ts').then(({ notifyWebBundleReady }) =>
        notifyWebBundleReady(),
      );
    }),
  );
}

const readyWithin = (milliseconds: number, ...work: Promise<void>[]) =>
  Promise.race([Promise.all(work), new Promise((resolve) => setTimeout(resolve, milliseconds))]);

// Not awaited by the module itself: the pages import its parts, and would wait for it in turn.
async function showFirstScreen(): Promise<void> {
  if (isTranscriptWindow) {
    await readyWithin(3000, firstTexts);
    await renderTranscriptWindowRoot();
    return;
  }
  // With its page at hand the first screen appears at once, without a spinner in between.
  await readyWithin(3000, firstTexts, preloadFirstPage());
  renderAppRoot();
  if (isNativeShell() || isDesktopRuntime()) reportCleanStart();
}

registerHooks({
  translate: (key, values) => t(key, { defaultValue: key, ...values }),
  language: currentLanguage,
  locale: currentLocale,
  signOutToLogin,
});
markPlatform();
observeTabSlides(document.body);
observeIconSwaps(document.body);
followLanguage((language) => {
  root.lang = currentLocale();
  if (!isDesktopHost()) return;
  void import('#shell/hosts/desktop/locale.ts').then(({ getLocaleAdapter }) =>
    getLocaleAdapter()?.setLanguage(language),
  );
});
if (!isTranscriptWindow) void runAcquisition();
void startSession();
if (inShellBuild) void openAppLinks();

void showFirstScreen();
