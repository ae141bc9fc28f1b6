/*
 * Collects image paths from the skins and from the stylesheets below this folder, and fails with a
 * list of those without a file.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { skins } from '#ui/styles/palettes/palettes.ts';

const art = import.meta.dirname;

test('all images that the skins use exist', () => {
  const sheets = readdirSync(art, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.css'))
    .map((file) => readFileSync(join(art, file), 'utf8'));
  // A match such as `/images/a/b.png` keeps its leading slash, so `public` can be put directly
  // before it. That path is relative to the working directory.
  const used = [JSON.stringify(skins), ...sheets].join().match(/\/(skins|images)\/[\w/-]+\.\w+/g)!;
  expect(used.filter((path) => !existsSync(`public${path}`))).toEqual([]);
});
