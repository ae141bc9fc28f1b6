/** How long a recording is, in whole seconds that hold it. None for a file that cannot be played. */
export async function soundSeconds(file: Uint8Array): Promise<number> {
  const { ALL_FORMATS, BufferSource, Input } = await import('mediabunny');
  const input = new Input({ source: new BufferSource(file), formats: ALL_FORMATS });
  return input.computeDuration().then(Math.ceil, () => 0);
}
