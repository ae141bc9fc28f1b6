import {
  ALL_FORMATS,
  BlobSource,
  BufferTarget,
  Conversion,
  Input,
  Mp4OutputFormat,
  Output,
  WebMOutputFormat,
} from 'mediabunny';

/** Answers with the same sound in a file with an index, or with nothing when there is none to make. */
self.onmessage = async ({ data: file }: MessageEvent<Blob>) => {
  const input = new Input({ source: new BlobSource(file), formats: ALL_FORMATS });
  const format = file.type.startsWith('audio/mp4') ? new Mp4OutputFormat() : new WebMOutputFormat();
  const output = new Output({ format, target: new BufferTarget() });
  try {
    // The first sound of some browsers begins a moment before the recording does.
    const copy = { shiftTolerance: Infinity };
    const conversion = await Conversion.init({ input, output, copy });
    await conversion.execute();
    self.postMessage(new Blob([output.target.buffer!], { type: file.type }));
  } catch {
    self.postMessage(undefined);
  }
};
