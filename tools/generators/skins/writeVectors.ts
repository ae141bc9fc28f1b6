import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';

const root = join(import.meta.dirname, '../../../public/skins');

/** Writes drawings as SVG files, each to its path below `public/skins`. */
export function writeVectors(drawings: Record<string, string>) {
  for (const [path, svg] of Object.entries(drawings)) {
    const file = join(root, path);
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, `${svg.replaceAll(/>\s+</g, '><')}\n`);
  }
}
