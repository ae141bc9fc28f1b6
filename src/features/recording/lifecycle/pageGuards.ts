import { warnBeforeUnload } from '#base/warnBeforeUnload.ts';
import {
  installPhoneAudioSession,
  type ObservedRecorder,
} from '#features/recorderState/phoneAudioSession.ts';
import { isIosShell } from '#hosts/iosShell.ts';
import { isMiniProgram } from '#hosts/miniProgram.ts';
import type { RecorderState } from '#features/recorderState/state.ts';
import { isRecording, shouldWarnBeforeRecordingUnload } from '#features/recorderState/phase.ts';

/** What the page asks of the recorder when it goes away. */
export interface RecorderBridge extends ObservedRecorder {
  getState(): RecorderState;
  abortStart(): void;
  stopForPageHide(): void;
  finishMiniProgramRecording(): void;
  refreshElapsed(): void;
  /** Stores the second that is being recorded. */
  storeLastSound(): void;
}

/** Saves what it can of a recording whose page goes away. Returns its removal. */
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
    // The mini program takes a page away without another word.
    if (document.hidden && isMiniProgram()) leave(recorder.finishMiniProgramRecording);
    // Nor does a phone whose browser is swiped away.
    else if (document.hidden && isRecording(recorder.getState())) recorder.storeLastSound();
    if (!document.hidden && isRecording(recorder.getState())) recorder.refreshElapsed();
  };

  window.addEventListener('pagehide', onPageHide, { signal });
  warnBeforeUnload(signal, () => {
    if (!shouldWarnBeforeRecordingUnload(recorder.getState())) return false;
    // Once the page is hidden, it is too late for that.
    recorder.storeLastSound();
    return true;
  });
  document.addEventListener('visibilitychange', onVisibilityChange, { signal });
  return () => {
    installed.abort();
    audioSession?.dispose();
  };
}
