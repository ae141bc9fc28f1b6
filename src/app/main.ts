import { untilIdle } from '#base/whenIdle.ts';
import { registerRecorderActions } from '#features/recorderState/actions.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import { currentLocale, firstTexts, followLanguage } from '#i18n/languages.ts';
import type { LanguageCode } from '#i18n/supportedLanguages.ts';
import { openAppPath } from '#routing/navigation.ts';
import { registerAppCallbacks } from '#transport/appCallbacks.ts';
// This module must load with the application, because it records the last key press or click.
import '#ui/dialogQueue/lastTouch.ts';
import { copyWithoutLooks } from '#ui/environment/copyWithoutLooks.ts';
import { followTranslator } from '#ui/environment/followTranslator.ts';
import { hideEscapeWhileComposing } from '#ui/environment/hideEscapeWhileComposing.ts';
import { refuseStrayFiles } from '#ui/environment/refuseStrayFiles.ts';
import { refuseSecondPresses } from '#ui/environment/secondPress.ts';
import { undoAtOnce } from '#ui/environment/undoAtOnce.ts';
import { animateChanges } from '#ui/motion/animateChanges.ts';
import { keepScrollAtPress } from '#ui/page/keepScrollAtPress.ts';
import { scrollWithKeys } from '#ui/page/scrollWithKeys.ts';
import { showFirstScreen } from './firstScreen.ts';
import { isShellBuild, isTranscriptWindow, preventAutoZoom, markPlatform } from './platform.ts';
import { signOutToLogin } from './refusedSession.ts';
import { reloadPage } from './reloadPage.ts';
import { appRouter } from './router.ts';
import { startSession } from './startSession.ts';

async function setDesktopLanguage(language: LanguageCode): Promise<void> {
  const { getLocaleAdapter } = await import('#hosts/desktop/locale.ts');
  // The menus need their texts.
  await firstTexts;
  getLocaleAdapter()?.setLanguage(language);
}

async function openAppLinks(): Promise<void> {
  const { installNativeAppLinks } = await import('#hosts/nativeAppLinks.ts');
  installNativeAppLinks((path) => {
    const { pathname, search } = appRouter.state.location;
    if (path !== pathname + search) openAppPath(path);
  });
}

async function endLostRecording(): Promise<void> {
  const native = await import('#features/microphone/native/endLostRecording.ts');
  await native.endLostRecording();
}

async function countInstall(): Promise<void> {
  const { runAcquisition } = await import('#transport/telemetry/acquisition.ts');
  await runAcquisition();
}

registerAppCallbacks({
  signOutToLogin,
  reloadAfterSession: reloadPage,
  // Wait until the page is idle, because this module uploads stored recordings and would slow down the start. It also
  // stores titles of recordings, for which it needs the texts.
  async loadRecordingRecoveries() {
    await Promise.all([untilIdle(), firstTexts]);
    return import('#features/upload/recovery/unsentRecordings.ts');
  },
  async deleteRecordingsOf(userId) {
    const { deleteRecordingsOf } = await import('./deleteRecordings.ts');
    await deleteRecordingsOf(userId);
  },
  async recoverNativeRecordings(userId) {
    const { recoverNativeRecordings } =
      await import('#features/recording/recovery/nativeRecordings.ts');
    await recoverNativeRecordings(userId);
  },
});
registerRecorderActions(
  async () => (await import('#features/recording/recorderActions.ts')).recorderActions,
);

/**
 * Starts the application. `entry.ts` calls this function only after this module has been evaluated. If requests were
 * sent earlier, browsers would read the whole file again for each of them, to record which code sends it.
 */
export async function startApplication(): Promise<void> {
  markPlatform(document.documentElement);
  preventAutoZoom();
  animateChanges();
  scrollWithKeys();
  keepScrollAtPress();
  refuseSecondPresses(document);
  undoAtOnce();
  copyWithoutLooks();
  hideEscapeWhileComposing();
  refuseStrayFiles();
  followTranslator();
  followLanguage((language) => {
    document.documentElement.lang = currentLocale();
    if (isDesktopHost()) void setDesktopLanguage(language);
  });
  if (!isTranscriptWindow) {
    if (isShellBuild) {
      void endLostRecording();
      void countInstall();
    }
    void startSession();
  }
  if (isShellBuild) void openAppLinks();
  await showFirstScreen();
}
