/*
 * Checks the build's rewriting of dynamic imports by calling the last plugin's transform directly,
 * with a stub for the bundler.
 */
import { expect, test } from 'vitest';
import { textTables } from './textTables.ts';

type Transform = (this: object, code: string, id: string) => Promise<string | undefined>;

test('each dynamic import of a module also loads its texts, even twice in one file', async () => {
  const transform = textTables().at(-1)!.transform as Transform;
  // Resolves each path to itself, so the expected marker contains `./a`.
  const build = { resolve: async (id: string) => ({ id }) };
  const changed = await transform.call(build, `[import('./a'), import('./a')]`, '/src/list.ts');
  const withItsTexts = `withTexts(import('./a'), 'texts of ./a')`;
  expect(changed).toContain(`[${withItsTexts}, ${withItsTexts}]`);
});
