import { baseMimeType } from '#base/baseMimeType.ts';
import type { Store } from '../store.ts';

const formats = {
  'audio/mp4': 'Mp4OutputFormat',
  'audio/wav': 'WavOutputFormat',
  'video/mp4': 'Mp4OutputFormat',
} as const;

/**
 * Adds the length and an index to a recorded file, because browsers leave them out and players need them to seek.
 * Removes everything after `endMs`.
 */
export async function makeSeekable(
  { objects, state }: Store,
  from: string,
  { key = from, endMs, grant }: { key?: string; endMs?: number; grant?: string } = {},
) {
  const { contentType } = objects.find(from)!;
  const { ALL_FORMATS, Conversion, FilePathSource, FilePathTarget, Input, ...media } =
    await import('mediabunny');
  const type = baseMimeType(contentType) as keyof typeof formats;
  const format = new media[formats[type] ?? 'WebMOutputFormat']();
  const convert = async (path: string) => {
    const source = new FilePathSource(objects.pathOf(from));
    const input = new Input({ source, formats: ALL_FORMATS });
    const output = new media.Output({ format, target: new FilePathTarget(path) });
    // In files from Firefox, the sound may begin slightly before time 0. Shift the whole file, so that this sound isn't
    // cut off.
    const copy = { shiftTolerance: Infinity };
    const cut = endMs !== undefined && {
      trim: { end: endMs / 1000 },
      copy: { ...copy, boundaryPolicy: 'shrink' as const },
    };
    try {
      await (await Conversion.init({ input, output, copy, ...cut })).execute();
    } finally {
      input.dispose();
    }
  };
  try {
    await objects.makeOnce(key, contentType, convert, { grant });
  } catch (failure) {
    // A file without an index can still be played, so keep the original. But if private sound had to be cut off, the
    // original must not be used.
    if (endMs !== undefined) throw failure;
    if (!state.isClosed) console.warn(failure);
  }
}
