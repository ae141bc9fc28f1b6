import { warnBeforeUnload } from '#base/warnBeforeUnload.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { isRecording, shouldWarnBeforeRecordingUnload } from '#features/recorderState/phase.ts';
import {
  installPhoneAudioSession,
  type ObservedRecorder,
} from '#features/recorderState/phoneAudioSession.ts';
import type { RecorderState } from '#features/recorderState/state.ts';
import { isIosShell } from '#hosts/iosShell.ts';
import { isMiniProgram } from '#hosts/miniProgram.ts';

/** The functions of the recorder that are called when the user leaves the page or returns to it. */
export interface RecorderBridge extends ObservedRecorder {
  getState(): RecorderState;
  abortStart(): void;
  stopForPageHide(): void;
  finishMiniProgramRecording(): void;
  /** Stores the sound of the current second. */
  storeLastSound(): void;
}

/**
 * Saves as much as possible of a recording when the user leaves its page. Returns a function that removes the
 * listeners.
 */
export function createPageLifecycleGuards(recorder: RecorderBridge): () => void {
  const installed = new AbortController();
  const { signal } = installed;
  const audioSession = installPhoneAudioSession(recorder);

  const leave = (stopRecording: () => void) => {
    if (recorder.getState().phase === 'starting') recorder.abortStart();
    if (isRecording(recorder.getState())) stopRecording();
  };
  const onPageHide = () => {
    if (isMiniProgram()) leave(recorder.finishMiniProgramRecording);
    else if (audioSession && isIosShell() && document.hidden) leave(audioSession.hide);
    else leave(recorder.stopForPageHide);
  };
  const onVisibilityChange = () => {
    // The mini program may close a hidden page without another event.
    if (document.hidden && isMiniProgram()) leave(recorder.finishMiniProgramRecording);
    // A phone may close a browser in the background without another event, so store the last sound now.
    else if (document.hidden && isRecording(recorder.getState())) recorder.storeLastSound();
    // Browsers slow down the timers of hidden pages, so the shown time may be old.
    else if (!document.hidden) currentTake()?.clock.refresh();
  };

  window.addEventListener('pagehide', onPageHide, { signal });
  warnBeforeUnload(signal, () => {
    if (!shouldWarnBeforeRecordingUnload(recorder.getState())) return false;
    // Store the sound before the browser asks the user. When the page closes, there is no time left for this.
    recorder.storeLastSound();
    return true;
  });
  document.addEventListener('visibilitychange', onVisibilityChange, { signal });
  return () => {
    installed.abort();
    audioSession?.dispose();
  };
}
