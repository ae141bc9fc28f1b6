/**
 * A recorder that hears its stream to the end. The browser's own one throws away at `stop` what the page had no time to take
 * in: seconds, where the page hung.
 */
export function createRecorder(stream: MediaStream, options: MediaRecorderOptions): MediaRecorder {
  const recorder = new MediaRecorder(stream, options);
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
    // A piece that was on its way may be told first. Behind the next one, nothing is left.
    afterNextPiece(() => afterNextPiece(end));
  };
  return recorder;
}
