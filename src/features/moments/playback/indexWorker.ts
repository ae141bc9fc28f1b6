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

/** Copies the sound into a new file with an index, which browsers need to seek. Sends undefined if that fails. */
self.onmessage = async ({ data: file }: MessageEvent<Blob>) => {
  const input = new Input({ source: new BlobSource(file), formats: ALL_FORMATS });
  const format = file.type.startsWith('audio/mp4') ? new Mp4OutputFormat() : new WebMOutputFormat();
  const output = new Output({ format, target: new BufferTarget() });
  try {
    // Some browsers write a first packet that starts before time 0. Without this tolerance, the sound would be encoded
    // again.
    const copy = { shiftTolerance: Infinity };
    const conversion = await Conversion.init({ input, output, copy });
    await conversion.execute();
    self.postMessage(new Blob([output.target.buffer!], { type: file.type }));
  } catch {
    self.postMessage(undefined);
  }
};
