// Draws a storm over the sea, the background for posters of conferences that have no picture.
import { writeFileSync } from 'node:fs';
import { crc32, deflateSync } from 'node:zlib';

const width = 1600;
const height = 900;
const horizon = 0.74;

/** Returns a random-looking number between 0 and 1, always the same for the same point. */
function grain(x, y) {
  const value = Math.sin(x * 127.1 + y * 311.7) * 43_758.5453;
  return value - Math.floor(value);
}
const ease = (part) => part * part * (3 - 2 * part);
const mix = (one, other, part) => one + (other - one) * part;

function noise(x, y) {
  const [left, top] = [Math.floor(x), Math.floor(y)];
  const [across, down] = [ease(x - left), ease(y - top)];
  const upper = mix(grain(left, top), grain(left + 1, top), across);
  const lower = mix(grain(left, top + 1), grain(left + 1, top + 1), across);
  return mix(upper, lower, down);
}

/** Adds up layers of noise. Each layer is half as large and half as strong as the one before. */
const clouds = (x, y, layers) =>
  Array.from({ length: layers }).reduce(
    (sum, _, layer) => sum + noise(x * 2 ** layer, y * 2 ** layer) / 2 ** (layer + 1),
    0,
  );

/** Returns the brightness of a point, from 0 to 1. */
function lightAt(x, y) {
  const sun = Math.exp(-(((x - 0.56) / 0.3) ** 2) - ((y - horizon + 0.07) / 0.2) ** 2);
  if (y > horizon) {
    const depth = (y - horizon) / (1 - horizon);
    const waves = noise(x * 14, 90 * Math.sqrt(depth)) * noise(x * 5 + 9, 40 * Math.sqrt(depth));
    const path = Math.exp(-(((x - 0.56) / (0.07 + 0.2 * depth)) ** 2));
    return 0.05 + waves * (0.3 + 1.5 * path * (1 - 0.6 * depth));
  }
  const turn = clouds(x * 3, y * 4, 3);
  const cloud = clouds(x * 4 + 2.4 * turn, y * 7 + 1.8 * turn, 5);
  return 0.05 + 1.1 * cloud ** 2 * (0.4 + y) + 1.15 * sun * cloud;
}

/** The colours for each brightness, from the night sky to the light behind the clouds. */
const ramp = [
  [0, 6, 10, 22],
  [0.3, 34, 48, 78],
  [0.6, 112, 130, 164],
  [0.85, 236, 208, 172],
  [1, 255, 244, 224],
];
function colour(index) {
  const light = index / 255;
  const end = Math.max(
    1,
    ramp.findIndex(([at]) => at >= light),
  );
  const [from, to] = [ramp[end - 1], ramp[end]];
  const part = (light - from[0]) / (to[0] - from[0]);
  return [1, 2, 3].map((channel) => Math.round(mix(from[channel], to[channel], part)));
}

function chunk(type, data) {
  const content = Buffer.concat([Buffer.from(type), data]);
  const frame = Buffer.alloc(content.length + 8);
  frame.writeUInt32BE(data.length);
  content.copy(frame, 4);
  frame.writeUInt32BE(crc32(content), content.length + 4);
  return frame;
}

const rows = Buffer.alloc((width + 1) * height);
for (let y = 0; y < height; y += 1)
  for (let x = 0; x < width; x += 1) {
    const light = Math.min(1, lightAt(x / width, y / height));
    rows[y * (width + 1) + x + 1] = Math.round(255 * light);
  }
const header = Buffer.alloc(13);
header.writeUInt32BE(width);
header.writeUInt32BE(height, 4);
// Each pixel has eight bits, which select a colour of the palette.
header.set([8, 3], 8);
const palette = Buffer.from(Array.from({ length: 256 }, (_, index) => colour(index)).flat());

writeFileSync(
  'public/conferences/storm-poster-background.png',
  Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', header),
    chunk('PLTE', palette),
    chunk('IDAT', deflateSync(rows, { level: 9 })),
    chunk('IEND', Buffer.alloc(0)),
  ]),
);
