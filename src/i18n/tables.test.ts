import { readdirSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { expect, test } from 'vitest';
import type { TextTable } from './textTable.ts';

function textsByKey(table: TextTable, prefix = ''): [string, string][] {
  return Object.entries(table).flatMap(([name, value]) =>
    typeof value === 'string' ? [[prefix + name, value]] : textsByKey(value, `${prefix}${name}.`),
  );
}

function textsOf(language: string): Map<string, string> {
  const files = readdirSync(join('locales', language)).map((file) =>
    join('locales', language, file),
  );
  return new Map(
    files.flatMap((file) =>
      textsByKey(JSON.parse(readFileSync(file, 'utf8')), `${basename(file, '.json')}.`),
    ),
  );
}

/** Returns the placeholders and tags of a text. A translation must have the same ones. */
const marksOf = (text: string): string =>
  (text.match(/\{\{\w+\}\}|<\/?\w+\/?>/g) ?? []).sort().join(' ');

const chinese = textsOf('zh');

test.each(['en', 'ja', 'ko', 'es', 'fr'])(
  '%s has every text, with the same placeholders and tags',
  (language) => {
    const texts = textsOf(language);
    expect([...texts.keys()].sort()).toEqual([...chinese.keys()].sort());
    const differing = [...chinese].filter(
      ([key, text]) => marksOf(text) !== marksOf(texts.get(key)!),
    );
    expect(differing).toEqual([]);
  },
);

test('no text is empty', () => {
  const languages = readdirSync('locales');
  const empty = languages.flatMap((language) =>
    [...textsOf(language)].filter(([, text]) => !text.trim()).map(([key]) => `${language} ${key}`),
  );
  expect(empty).toEqual([]);
});

test('French punctuation has a non-breaking space, so that it never begins a line', () => {
  const breaking = [...textsOf('fr')].filter(([, text]) => / [:;?!»]|« /.test(text));
  expect(breaking).toEqual([]);
});

test('each text key in the code exists', () => {
  const sources = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((file) =>
    /\.tsx?$/.test(file),
  );
  const missing = sources.flatMap((file) => {
    const asked = readFileSync(join('src', file), 'utf8').matchAll(
      /(?:\b(?:t|translate)\(\s*|i18nKey=)['"]([\w.]+)['"]/g,
    );
    return [...asked].filter(([, key]) => !chinese.has(key!)).map(([, key]) => `${file}: ${key}`);
  });
  expect(missing).toEqual([]);
});
