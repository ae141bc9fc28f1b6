/*
 * Reports the loudness of a stream while its audio context runs. An analyser node holds the latest
 * samples, and a loop over animation frames reads them. The meter takes over the context and
 * closes it at the end or on failure.
 */
import { waitForAudioContextRunning } from './context.ts';
import { audioLevelFromSamples } from './levels.ts';

const intervalMs = 100;

/** Measures the level of a stream. Returns a function that ends the measurement and closes the context. */
export function startAnalyserLevelMeter(
  context: AudioContext,
  stream: MediaStream,
  onLevel: (level: number) => void,
): () => void {
  const end = () => void context.close().catch(() => {});
  try {
    const source = context.createMediaStreamSource(stream);
    const analyser = context.createAnalyser();
    analyser.fftSize = 1024;
    source.connect(analyser);
    const stopReading = readLevels(context, analyser, onLevel);
    return () => {
      stopReading();
      source.disconnect();
      end();
    };
  } catch {
    // Without a working source there are no levels, and the context is already closed, so the
    // caller gets a function with nothing left to do.
    end();
    return () => {};
  }
}

function readLevels(
  context: AudioContext,
  analyser: AnalyserNode,
  onLevel: (level: number) => void,
): () => void {
  const samples = new Float32Array(analyser.fftSize);
  const reading = new AbortController();
  let readAt = 0;
  let frame = requestAnimationFrame(function read(now) {
    // Requested before the check, because the early return would otherwise end the loop.
    frame = requestAnimationFrame(read);
    if (context.state !== 'running' || now - readAt < intervalMs) return;
    readAt = now;
    analyser.getFloatTimeDomainData(samples);
    onLevel(audioLevelFromSamples(samples));
  });
  // If the wait fails, the loop goes on and reports levels as soon as the context runs.
  waitForAudioContextRunning(context, reading.signal).catch(() => {});
  document.addEventListener(
    'visibilitychange',
    () => {
      if (document.visibilityState === 'visible' && context.state !== 'running')
        context.resume().catch(() => {});
    },
    { signal: reading.signal },
  );
  return () => {
    reading.abort();
    cancelAnimationFrame(frame);
  };
}
