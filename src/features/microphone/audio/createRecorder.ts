import { isChromiumBrowser } from '#ui/glass/browser.ts';

/**
 * Creates a `MediaRecorder` whose `stop` loses no sound. Chromium would drop the sound that the page hasn't processed
 * yet.
 */
export function createRecorder(stream: MediaStream, options: MediaRecorderOptions): MediaRecorder {
  const recorder = new MediaRecorder(stream, options);
  // Other browsers lose nothing at `stop`. Safari would lose up to a second if `requestData` were called before it.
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
    // The next events may still deliver earlier data, so request the last data after them.
    afterNextPiece(() => setTimeout(() => afterNextPiece(end)));
  };
  return recorder;
}
