import { expect, onTestFinished, test } from 'vitest';
import { ConferenceProgramCompositor } from './programCompositor.ts';

const size = { codedWidth: 1280, codedHeight: 720 };
const pixels = size.codedWidth * size.codedHeight;

type Colour = 'red' | 'blue';
const colours = { red: [81, 90, 240], blue: [41, 240, 110] } as const;

/** A camera that sees one colour only, and writes it as cameras of different makes do. */
function filmColour(colour: Colour, format: 'I420' | 'NV12'): MediaStream {
  const [brightness, ...others] = colours[colour];
  const values = new Uint8Array(pixels * 1.5).fill(brightness, 0, pixels);
  for (let index = pixels; index < values.length; index += 1)
    values[index] = format === 'NV12' ? others[index % 2]! : others[index < pixels * 1.25 ? 0 : 1]!;
  const track = new MediaStreamTrackGenerator({ kind: 'video' });
  const writer = track.writable.getWriter();
  const timer = setInterval(() => {
    const frame = new VideoFrame(values, { format, ...size, timestamp: performance.now() * 1000 });
    writer.write(frame).catch(() => frame.close());
  }, 50);
  onTestFinished(() => clearInterval(timer));
  return new MediaStream([track]);
}

/** What is seen in the corner of a programme, and beside it. */
async function lookAt(program: MediaStream): Promise<(Colour | 'other')[]> {
  const [track] = program.getVideoTracks();
  const reader = new MediaStreamTrackProcessor({
    track: track!.clone() as MediaStreamVideoTrack,
  }).readable.getReader();
  const { value: frame } = await reader.read();
  const canvas = new OffscreenCanvas(size.codedWidth, size.codedHeight);
  const context = canvas.getContext('2d')!;
  context.drawImage(frame!, 0, 0);
  frame!.close();
  await reader.cancel();
  return [
    [1250, 690],
    [100, 100],
  ].map(([x, y]) => {
    const [red, green, blue] = context.getImageData(x!, y!, 1, 1).data;
    if (green! > 60) return 'other';
    if (red! > 200 && blue! < 60) return 'red';
    return blue! > 200 && red! < 60 ? 'blue' : 'other';
  });
}

test.each(['I420', 'NV12'] as const)(
  'shows the camera in the corner of a shared screen, and alone without one (%s)',
  async (format) => {
    const compositor = new ConferenceProgramCompositor();
    onTestFinished(() => compositor.stop());
    const camera = filmColour('red', format);
    compositor.update({ camera, screen: filmColour('blue', format) });
    await expect.poll(() => lookAt(compositor.stream())).toEqual(['red', 'blue']);
    compositor.update({ camera });
    await expect.poll(() => lookAt(compositor.stream())).toEqual(['red', 'red']);
  },
);
