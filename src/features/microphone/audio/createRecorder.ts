import { isChromiumBrowser } from '#ui/glass/browser.ts';

/**
 * Creates a `MediaRecorder` whose `stop` loses no sound. Chromium's own `stop` drops sound that the page hasn't
 * processed yet, so this `stop` requests the data first. Other browsers don't need the request, and Safari would even
 * lose sound by it.
 */
export function createRecorder(stream: MediaStream, options: MediaRecorderOptions): MediaRecorder {
  const recorder = new MediaRecorder(stream, options);
  if (!isChromiumBrowser()) return recorder;
  const end = recorder.stop.bind(recorder);
  let isEnding = false;
  /** The recorder may have stopped by itself, and then delivers no more data. */
  const afterNextPiece = (step: () => void) => {
    if (recorder.state === 'inactive') return;
    recorder.addEventListener('dataavailable', step, { once: true });
    recorder.requestData();
  };
  recorder.stop = () => {
    if (isEnding || recorder.state === 'inactive') return;
    isEnding = true;
    recorder.pause();
    // The next events may still deliver earlier data. Let all of them fire, then request the last data.
    afterNextPiece(() => setTimeout(() => afterNextPiece(end)));
  };
  return recorder;
}
