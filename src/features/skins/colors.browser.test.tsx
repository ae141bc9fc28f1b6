/*
 * Checks in a browser that the data attributes of an element select the right accent colour and
 * font from the style sheet. Each case sets the attributes with `paint` and then reads the
 * computed style. The tests share the root element, so its attributes are cleared after each one.
 */
import { afterEach, expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import '#ui/styles/styles.css';

const root = document.documentElement;
const panel = document.body.appendChild(document.createElement('div'));
/**
 * The variable is compared as text, with three numbers such as `0 68 204`.
 */
const accent = (element: Element) => getComputedStyle(element).getPropertyValue('--vl-accent');

function paint(element: HTMLElement, look: Record<string, string>): void {
  // `Object.assign` alone would keep old attributes that `look` doesn't name. An empty `look`
  // therefore clears the element.
  for (const name of Object.keys(element.dataset)) delete element.dataset[name];
  Object.assign(element.dataset, look);
}

afterEach(() => paint(root, {}));

const modern = { skin: 'default', uiVersion: '2' };
test.each([
  ['a light-only skin in dark mode', { skin: 'holland', appearance: 'dark' }, '0 68 204'],
  ['a page without a theme', modern, '33 32 30'],
  [
    'a colour theme in dark mode',
    { ...modern, ui2Theme: 'ocean', appearance: 'dark' },
    '126 172 230',
  ],
  ['the theme of a skin', { ...modern, ui2Theme: 'pixfarm', appearance: 'dark' }, '174 207 112'],
])('the root element has the accent colour of %s', (_name, look, expected) => {
  paint(root, look);
  expect(accent(root)).toBe(expected);
});

test.each([
  [{ skinPreview: 'ink' }, '184 58 47'],
  [{ skinPreview: 'ink', appearance: 'dark' }, '212 106 92'],
  [{ skinPreview: 'default' }, '8 122 85'],
  [{ skinPreview: 'default', appearance: 'dark' }, '70 202 146'],
])('the preview %o has its own colours on a dark page with another theme', (look, expected) => {
  // Custom properties are inherited, so a preview without its own accent would show that of the
  // page.
  paint(root, { ...modern, ui2Theme: 'cyber', appearance: 'dark' });
  paint(panel, look);
  expect(accent(panel)).toBe(expected);
});

// Both texts start with the same character, so only the rest can tell the languages apart: `す` is
// Japanese.
test.each([
  ['直す', 'Hiragino Mincho ProN'],
  ['直接', 'Songti SC'],
])('shows %s in the font that the skin has for this language', (markdown, font) => {
  paint(root, { ...modern, ui2Font: 'ink' });
  const place = renderElement(<MarkdownView label="" markdown={markdown} />);
  const { fontFamily } = getComputedStyle(place.querySelector('p')!);
  expect(fontFamily).toMatch(new RegExp(`^"Iowan Old Style".*"${font}"`));
});
