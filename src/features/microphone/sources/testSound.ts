import { createAudioContext } from '../audio/context.ts';

/** Returns the highest sample value of a stream during the given time. */
export async function loudness(stream: MediaStream, milliseconds = 1000): Promise<number> {
  const context = createAudioContext()!;
  const analyser = new AnalyserNode(context, { fftSize: 32_768 });
  context.createMediaStreamSource(stream).connect(analyser);
  const samples = new Float32Array(analyser.fftSize);
  let loudest = 0;
  while (context.currentTime * 1000 < milliseconds) {
    await new Promise((resolve) => setTimeout(resolve, 20));
    analyser.getFloatTimeDomainData(samples);
    for (const sample of samples) loudest = Math.max(loudest, Math.abs(sample));
  }
  await context.close();
  return loudest;
}

/** Creates a stream with a steady tone, which replaces the sound of a shared screen in tests. */
export function playingStream(): MediaStream {
  const context = createAudioContext()!;
  const tone = context.createOscillator();
  const output = context.createMediaStreamDestination();
  tone.connect(output);
  tone.start();
  return output.stream;
}
