/*
 * Compares the language files with the Chinese one, which serves as the reference for keys,
 * placeholders and tags, and looks up the keys used in the source code in it. Paths are relative,
 * so the tests must run from the folder that contains `locales` and `src`.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { SUPPORTED_LANGUAGES } from './supportedLanguages.ts';
import type { TextTable } from './textTable.ts';

/**
 * Flattens nested groups into dotted keys: `retry` inside `common` becomes "common.retry", the
 * form that `t` takes.
 */
function textsByKey(table: TextTable, prefix = ''): [string, string][] {
  return Object.entries(table).flatMap(([name, value]) =>
    typeof value === 'string' ? [[prefix + name, value]] : textsByKey(value, `${prefix}${name}.`),
  );
}

const textsOf = (language: string) =>
  new Map(textsByKey(JSON.parse(readFileSync(join('locales', `${language}.json`), 'utf8'))));

/** Returns the placeholders and tags of a text. A translation must have the same ones. */
const marksOf = (text: string): string =>
  (text.match(/\{\{\w+\}\}|<\/?\w+\/?>/g) ?? []).sort().join(' ');

const chinese = textsOf('zh');

test.each(['en', 'ja', 'ko', 'es', 'fr'])(
  '%s has every text, with the same placeholders and tags',
  (language) => {
    const texts = textsOf(language);
    // Comes before the comparison of marks, which would throw on a key that this language lacks.
    expect([...texts.keys()].sort()).toEqual([...chinese.keys()].sort());
    const differing = [...chinese].filter(
      ([key, text]) => marksOf(text) !== marksOf(texts.get(key)!),
    );
    expect(differing).toEqual([]);
  },
);

test('no text is empty', () => {
  const languages = Object.keys(SUPPORTED_LANGUAGES);
  const empty = languages.flatMap((language) =>
    [...textsOf(language)].filter(([, text]) => !text.trim()).map(([key]) => `${language} ${key}`),
  );
  expect(empty).toEqual([]);
});

test('French punctuation has a non-breaking space, so that it never begins a line', () => {
  // Matches ordinary spaces only, so a non-breaking space passes.
  const breaking = [...textsOf('fr')].filter(([, text]) => / [:;?!»]|« /.test(text));
  expect(breaking).toEqual([]);
});

test('each text key in the code exists', () => {
  const sources = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((file) =>
    /\.tsx?$/.test(file),
  );
  const missing = sources.flatMap((file) => {
    // Finds only keys written as literals; variables and templates are passed over. The word
    // boundary keeps out calls such as `format('...')`, which also end in "t(".
    const asked = readFileSync(join('src', file), 'utf8').matchAll(
      /(?:\b(?:t|translate)\(\s*|i18nKey=)['"]([\w.]+)['"]/g,
    );
    // The map holds single texts only, so a key that names a whole group counts as missing.
    return [...asked].filter(([, key]) => !chinese.has(key!)).map(([, key]) => `${file}: ${key}`);
  });
  expect(missing).toEqual([]);
});
