import { baseMimeType } from '#base/baseMimeType.ts';
import type { Store } from '../store.ts';

const formats = {
  'audio/mp4': 'Mp4OutputFormat',
  'audio/wav': 'WavOutputFormat',
  'video/mp4': 'Mp4OutputFormat',
} as const;

/**
 * Lets players jump in a replay: browsers write what they record at once, without its length and an index. What comes
 * after its end is left out.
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
    // Firefox writes a sound that begins a moment before the recording does: all of it moves, and none is left out.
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
    // What is only to be indexed plays from its beginning as it is.
    if (endMs !== undefined) throw failure;
    if (!state.isClosed) console.warn(failure);
  }
}
