export const frameMs = 200;
export const sampleRate = 16_000;

/** Returns a frame of 200 ms for each character: "x" is speech, and "." is the noise of a quiet room. */
export const framesOf = (sound: string) =>
  [...sound].map((each) => {
    const level = each === 'x' ? 5000 : 30;
    return new Uint8Array(new Int16Array((sampleRate * frameMs) / 1000).fill(level).buffer);
  });
