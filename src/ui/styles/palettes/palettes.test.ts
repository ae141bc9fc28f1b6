/*
 * Checks the colours of all skins and themes as they appear once their palettes are layered.
 * `looks` lists the layers, `paintings` merges them into one set of tokens for each appearance,
 * and the contrast test runs once for each set. The last test looks at the palettes themselves,
 * for tokens that a dark palette leaves out.
 */
import { expect, test } from 'vitest';
import { contrastRatio, type Rgb } from '#ui/palette/color.ts';
import { defaultDark, defaultLight, type Palette, type Token } from './defaultSkin.ts';
import { secondGenerationDark, secondGenerationLight } from './secondGeneration.ts';
import { skins } from './palettes.ts';
import { skinPalette } from './skinColors.ts';
import { themes } from './themes.ts';

const defaultSkin: Palette = { light: defaultLight, dark: defaultDark };
const secondGeneration: Palette = { light: secondGenerationLight, dark: secondGenerationDark };

/** Each skin and theme with the palettes that it combines. Later palettes override earlier ones. */
const looks: [name: string, layers: Palette[]][] = [
  ['default skin', [defaultSkin]],
  ['no theme', [defaultSkin, secondGeneration]],
  ...Object.entries(skins).flatMap(([id, skin]): [string, Palette[]][] => [
    [`${id} skin`, [skinPalette(skin)]],
    [`${id} theme`, [defaultSkin, secondGeneration, skinPalette(skin, skin.theme)]],
  ]),
  ...Object.entries(themes).map(([id, theme]): [string, Palette[]] => [
    `${id} theme`,
    [defaultSkin, secondGeneration, theme],
  ]),
];

/**
 * In the dark appearance, the light and dark values of a layer are both applied before the next
 * layer. So a token that a later layer sets only in its light palette overrides the dark value of
 * an earlier layer.
 */
const paintings = looks.flatMap(([name, layers]) => {
  const light = Object.assign({}, defaultLight, ...layers.map((layer) => layer.light));
  // The last layer decides whether there is a dark appearance. A skin that is light only is
  // checked once, under its plain name.
  if (!layers.at(-1)!.dark) return [{ name, tokens: light }];
  const dark = Object.assign({}, light, ...layers.flatMap((layer) => [layer.light, layer.dark]));
  return [
    { name: `${name}, light`, tokens: light },
    { name: `${name}, dark`, tokens: dark },
  ];
});

const text: Token[] = [
  '--vl-ink',
  '--vl-muted',
  '--vl-faint',
  '--vl-placeholder',
  '--vl-accent-dark',
];
const states: Token[] = [
  '--vl-danger',
  '--vl-warn',
  '--vl-success',
  '--vl-blue',
  '--vl-plum',
  '--vl-pink',
];
const white = '255 255 255';
const grounds: Token[] = ['--vl-bg', '--vl-panel', '--vl-surface', '--vl-accent-soft'];
/**
 * Each entry has a foreground, a background and the lowest contrast allowed between them. The
 * first lines combine 11 text and state colours with 4 backgrounds, which gives 44 pairs.
 */
const pairs: [ink: Token | typeof white, ground: Token, least: number][] = [
  ...[...text, ...states].flatMap((ink) =>
    grounds.map((ground): [Token, Token, number] => [ink, ground, 4.5]),
  ),
  ...grounds.map((ground): [Token, Token, number] => ['--vl-line-strong', ground, 3]),
  ['--vl-accent-foreground', '--vl-accent', 4.5],
  ['--vl-accent-foreground', '--vl-accent-hover', 4.5],
  ['--vl-ink', '--vl-raised', 4.5],
  ['--vl-chat-user-ink', '--vl-chat-user-bg', 4.5],
  ['--vl-kg-label', '--vl-kg-canvas', 4.5],
  ['--vl-kg-edge-label', '--vl-kg-canvas', 4.5],
  ['--vl-graph-text', '--vl-graph-fill', 4.5],
  ['--vl-poster-text', '--vl-poster-shade', 4.5],
  ['--vl-poster-accent', '--vl-poster-shade', 4.5],
  ['--vl-accent-contrast', '--vl-accent', 3],
  ['--vl-accent-dark', '--vl-track', 3],
  ['--vl-focus', '--vl-bg', 3],
  [white, '--vl-danger-fill', 4.5],
];

test.each(paintings)('$name: all text has enough contrast', ({ tokens }) => {
  // Follows references such as `var(--vl-ink)` until it reaches channels. White isn't a token, so
  // the lookup finds nothing and the string itself is used.
  const color = (token: string): Rgb => {
    const value = tokens[token] ?? token;
    const [, other] = /^var\((.+)\)$/.exec(value) ?? [];
    return other ? color(other) : (value.split(' ').map(Number) as unknown as Rgb);
  };
  const tooFaint = pairs
    .map(([ink, ground, least]) => ({
      ink,
      ground,
      least,
      is: contrastRatio(color(ink), color(ground)),
    }))
    .filter(({ is, least }) => is < least);
  expect(tooFaint).toEqual([]);
});

// The light rule of a theme also matches in the dark appearance, so a token missing from the dark
// palette would show its light value there. Skins aren't included, because they set the tokens of
// their scales only in the light palette.
test('sets every token of a light palette in its dark palette, too', () => {
  const forgotten = Object.entries({ secondGeneration, ...themes }).flatMap(
    ([id, { light, dark }]) =>
      Object.keys(dark ? light : {})
        .filter((token) => !(token in dark!))
        .map((token) => [id, token]),
  );
  expect(forgotten).toEqual([]);
});
