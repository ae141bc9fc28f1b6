import { glassDisplacementMap, type GlassShape } from './displacementMap.ts';

export interface GlassLens {
  /** The displacement map as a data URL. */
  map: string;
  width: number;
  height: number;
  scale: number;
}

export interface CachedLens {
  lens: GlassLens;
  /** Set once the browser has decoded the image, so that the filter can use the map at once. */
  decoded: boolean;
  ready: Promise<void>;
}

const capacity = 24;
const cache = new Map<string, CachedLens>();

/**
 * Returns the lens for a surface of this size, from the cache if possible. Returns undefined if the browser provides no
 * canvas.
 */
export function getGlassLens(
  width: number,
  height: number,
  radius: number,
  shape: GlassShape,
): CachedLens | undefined {
  const key = [shape, width, height, radius].join(':');
  const entry = cache.get(key) ?? makeLens(width, height, radius, shape);
  if (!entry) return undefined;
  // Move the entry to the end of the cache, so that the least recently used entry is always the first.
  cache.delete(key);
  cache.set(key, entry);
  if (cache.size > capacity) cache.delete(cache.keys().next().value!);
  return entry;
}

function makeLens(width: number, height: number, radius: number, shape: GlassShape) {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext('2d');
  if (!context) return undefined;
  const { pixels, scale } = glassDisplacementMap(width, height, radius, shape);
  context.putImageData(new ImageData(pixels, width, height), 0, 0);

  const lens = { map: canvas.toDataURL(), width, height, scale };
  const picture = new Image();
  picture.src = lens.map;
  const entry: CachedLens = {
    lens,
    decoded: false,
    ready: picture
      .decode()
      .catch(() => {})
      .then(() => void (entry.decoded = true)),
  };
  return entry;
}
