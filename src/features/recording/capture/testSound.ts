import { createAudioContext } from '#features/recorder/audio/context.ts';

/** The loudest sample that a stream holds within some milliseconds. */
export async function loudness(stream: MediaStream, milliseconds = 300): Promise<number> {
  const context = createAudioContext()!;
  const analyser = context.createAnalyser();
  context.createMediaStreamSource(stream).connect(analyser);
  const samples = new Float32Array(analyser.fftSize);
  let loudest = 0;
  const end = performance.now() + milliseconds;
  while (performance.now() < end) {
    await new Promise((resolve) => setTimeout(resolve, 20));
    analyser.getFloatTimeDomainData(samples);
    loudest = Math.max(loudest, ...samples.map(Math.abs));
  }
  await context.close();
  return loudest;
}

/** A steady tone in place of what a screen plays. */
export function playingStream(): MediaStream {
  const context = createAudioContext()!;
  const tone = context.createOscillator();
  const output = context.createMediaStreamDestination();
  tone.connect(output);
  tone.start();
  return output.stream;
}
