/** Converts samples to 16-bit PCM, little-endian. */
export function floatToPcm16(samples: Float32Array): Uint8Array<ArrayBuffer> {
  const view = new DataView(new ArrayBuffer(samples.length * 2));
  samples.forEach((sample, index) => {
    const value = Math.max(-1, Math.min(1, sample));
    // The factors differ because 16 bits reach from -32,768 to 32,767. So -0.5 becomes -16,384,
    // and 1 becomes 32,767.
    view.setInt16(index * 2, value * (value < 0 ? 32_768 : 32_767), true);
  });
  return new Uint8Array(view.buffer);
}
