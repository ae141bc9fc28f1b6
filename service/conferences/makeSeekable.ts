import { createReadStream, rmSync } from 'node:fs';
import { join } from 'node:path';
import { baseMimeType } from '#base/baseMimeType.ts';
import type { Store } from '../store.ts';

/** Lets players jump in a video: browsers write what they record at once, without its length and an index. */
export async function makeSeekable({ objects, state }: Store, key: string) {
  const { contentType } = objects.find(key)!;
  const { ALL_FORMATS, Conversion, FilePathSource, FilePathTarget, Input, ...media } =
    await import('mediabunny');
  const isMp4 = baseMimeType(contentType) === 'video/mp4';
  const format = isMp4 ? new media.Mp4OutputFormat() : new media.WebMOutputFormat();
  const file = join(state.folder, `${key.replaceAll('/', '-')}.indexed`);
  const input = new Input({
    source: new FilePathSource(objects.pathOf(key)),
    formats: ALL_FORMATS,
  });
  const output = new media.Output({ format, target: new FilePathTarget(file) });
  try {
    // Firefox writes a sound that begins a moment before the recording does: all of it moves, and none is left out.
    const copy = { shiftTolerance: Infinity };
    await (await Conversion.init({ input, output, copy })).execute();
    await objects.put(key, contentType, createReadStream(file));
  } catch (failure) {
    // It plays from its beginning as it is.
    if (!state.isClosed) console.warn(failure);
  } finally {
    input.dispose();
    rmSync(file, { force: true });
  }
}
