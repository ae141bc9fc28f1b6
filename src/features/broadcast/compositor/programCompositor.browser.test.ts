/*
 * Runs the compositor in a real browser and checks the pixels that come out. Synthetic cameras and
 * screens deliver frames of one colour, and the program stream is played in a video element and
 * drawn on a canvas, where single pixels tell which source is visible. The checks poll, because
 * new sources reach the output only after some frames and the delay of the mixer.
 */
import { expect, onTestFinished, test } from 'vitest';
import { ConferenceProgramCompositor } from './programCompositor.ts';

const size = { codedWidth: 1280, codedHeight: 720 };
const pixels = size.codedWidth * size.codedHeight;

type Colour = 'red' | 'blue';
/**
 * The brightness, then the two colour values, in the order in which the frames store them.
 */
const colours = { red: [81, 90, 240], blue: [41, 240, 110] } as const;

/** Returns the stream of a camera that shows only one colour, in the given pixel format. */
function filmColour(colour: Colour, format: 'I420' | 'NV12'): MediaStream {
  const [brightness, ...others] = colours[colour];
  // Each block of four pixels shares two colour values, which makes 1.5 values per pixel: 921,600
  // for the brightness and 460,800 for the colours.
  const values = new Uint8Array(pixels * 1.5).fill(brightness, 0, pixels);
  // NV12 alternates the two colour values. I420 stores all of the first, up to `pixels * 1.25`,
  // and then all of the second.
  for (let index = pixels; index < values.length; index += 1)
    values[index] = format === 'NV12' ? others[index % 2]! : others[index < pixels * 1.25 ? 0 : 1]!;
  const track = new MediaStreamTrackGenerator({ kind: 'video' });
  const writer = track.writable.getWriter();
  const timer = setInterval(() => {
    // Frame timestamps are in microseconds, hence the factor of 1000.
    const frame = new VideoFrame(values, { format, ...size, timestamp: performance.now() * 1000 });
    writer.write(frame).catch(() => frame.close());
  }, 50);
  onTestFinished(() => clearInterval(timer));
  return new MediaStream([track]);
}

/** Returns a canvas with the current picture of a program stream, scaled by `scale`. */
async function nextPicture(program: MediaStream, scale = 1) {
  const video = document.createElement('video');
  Object.assign(video, { muted: true, srcObject: program });
  await video.play();
  const canvas = new OffscreenCanvas(size.codedWidth * scale, size.codedHeight * scale);
  const context = canvas.getContext('2d')!;
  context.drawImage(video, 0, 0, canvas.width, canvas.height);
  video.srcObject = null;
  return context;
}

/** Returns the colour in the corner of the picture, and the colour outside that corner. */
async function lookAt(program: MediaStream): Promise<(Colour | 'other')[]> {
  const picture = await nextPicture(program);
  // The camera's corner spans x from 923 to 1256 and y from 509 to 696, so the first point lies
  // just inside it and the second far outside.
  return [
    [1250, 690],
    [100, 100],
  ].map(([x, y]) => {
    const [red, green, blue] = picture.getImageData(x!, y!, 1, 1).data;
    // The limits are loose, because converting the colours shifts them a little. Black or grey
    // gives 'other'.
    if (green! > 60) return 'other';
    if (red! > 200 && blue! < 60) return 'red';
    return blue! > 200 && red! < 60 ? 'blue' : 'other';
  });
}

test.each(['I420', 'NV12'] as const)(
  'shows the camera in the corner of a shared screen, and in full size without a screen (%s)',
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

test('still shows new pictures after another compositor with the same camera has stopped', async () => {
  const [stopped, running] = [new ConferenceProgramCompositor(), new ConferenceProgramCompositor()];
  onTestFinished(() => running.stop());
  const camera = filmColour('red', 'I420');
  for (const compositor of [stopped, running]) compositor.update({ camera });
  // Both must show the camera before one stops, so that its frames are already being shared.
  for (const compositor of [stopped, running])
    await expect.poll(() => lookAt(compositor.stream())).toEqual(['red', 'red']);
  stopped.stop();
  // The new screen changes the expected picture, so an old picture that merely stayed visible
  // would not pass.
  running.update({ camera, screen: filmColour('blue', 'I420') });
  await expect.poll(() => lookAt(running.stream())).toEqual(['red', 'blue']);
});

test('shows moving pictures each time the camera is turned on', async () => {
  const compositor = new ConferenceProgramCompositor();
  onTestFinished(() => compositor.stop());
  for (let time = 0; time < 5; time += 1) {
    const camera = await navigator.mediaDevices.getUserMedia({ video: { width: size.codedWidth } });
    compositor.update({ camera });
    const seen = new Set<string>();
    const look = async () => {
      const picture = await nextPicture(compositor.stream(), 1 / 8);
      // Identical pictures give the same string, so the set grows only when the picture changes.
      seen.add(picture.getImageData(0, 0, 160, 90).data.join());
      return seen.size;
    };
    // A black picture and the first frame of a camera that stands still would already be two, so wait for more.
    await expect.poll(look).toBeGreaterThan(4);
    compositor.update({});
    for (const track of camera.getTracks()) track.stop();
  }
});
