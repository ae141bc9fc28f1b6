import { isChromiumBrowser } from '#ui/glass/browser.ts';

/**
 * A recorder that hears its stream to the end. That of Chromium throws away at `stop` what the page had no time to take in:
 * seconds, where the page hung. Others end whole by themselves, and Safari loses up to a second where it is asked before.
 */
export function createRecorder(stream: MediaStream, options: MediaRecorderOptions): MediaRecorder {
  const recorder = new MediaRecorder(stream, options);
  if (!isChromiumBrowser()) return recorder;
  const end = recorder.stop.bind(recorder);
  let isEnding = false;
  /** It may have ended by itself meanwhile. */
  const afterNextPiece = (step: () => void) => {
    if (recorder.state === 'inactive') return;
    recorder.addEventListener('dataavailable', step, { once: true });
    recorder.requestData();
  };
  recorder.stop = () => {
    if (isEnding || recorder.state === 'inactive') return;
    isEnding = true;
    recorder.pause();
    // Pieces that were on their way are told first, all at once. Behind the one that is asked for then, nothing is left.
    afterNextPiece(() => setTimeout(() => afterNextPiece(end)));
  };
  return recorder;
}
