/*
 * Plays a browser translator against React: text nodes are swapped for `font` elements, then React
 * renders new props into the same paragraph. This runs once for each entry of `ways`, because each
 * produces different mutations. Every round translates, waits until the observer has handled the
 * changes, and renders again.
 */
import type { ReactNode } from 'react';
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { followTranslator } from './followTranslator.ts';

/**
 * Upper case stands for the translation, so the test can tell it from text that React wrote.
 */
function font(text: string): HTMLElement {
  const words = document.createElement('font');
  words.append(text.toUpperCase());
  return words;
}

/** The ways in which browsers and extensions replace a text node with its translation. */
const ways: Record<string, (text: Text) => void> = {
  'in one step': (text) => text.replaceWith(font(text.data)),
  'with its words before the text': (text) => {
    text.before(font(text.data));
    text.remove();
  },
  'with its words after the text': (text) => {
    text.after(font(text.data));
    text.remove();
  },
  'into the gap of the text': (text) => {
    // Note the position first, because a removed text has neither a parent nor a sibling.
    const { parentNode, nextSibling } = text;
    text.remove();
    parentNode!.insertBefore(font(text.data), nextSibling);
  },
  'around the text': (text) => {
    const words = document.createElement('font');
    text.before(words);
    words.append(text);
    // The text now sits inside the first `font`, so this leaves one `font` nested in another.
    text.replaceWith(font(text.data));
  },
};

function translate(root: Node, replace: (text: Text) => void): void {
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  // Collect the texts before replacing any, because the walker would lose its place when its
  // current node leaves the page.
  const texts: Text[] = [];
  while (walker.nextNode()) texts.push(walker.currentNode as Text);
  // Texts inside a `font` are translated already, so a repeated call changes only what React has
  // added or restored.
  texts.filter(({ parentNode }) => parentNode?.nodeName !== 'FONT').forEach(replace);
}

/** Waits until the observers have run and the module that handles translations has loaded. */
const settle = async () => {
  // The same import as in `followTranslator`, so its module is ready when this resolves. The
  // timeout then lets pending callbacks finish.
  await import('./translatedTexts.ts');
  await new Promise((resolve) => void setTimeout(resolve));
};

/**
 * `isLive` adds a text at the start and swaps the last text for an element, so React must insert
 * and remove nodes next to translated ones, not just update words.
 */
const Page = ({ spoken, isLive = false }: { spoken: string; isLive?: boolean }) => (
  <p>
    {isLive && 'live '}
    {spoken} words{isLive ? <b>!</b> : ' at rest'}
  </p>
);

test.each(Object.entries(ways))('updates a page that was translated %s', async (_, replace) => {
  const stop = followTranslator();
  const root = renderElement(<Page spoken="two" />);
  const show = async (page: ReactNode) => {
    renderElement(page);
    await settle();
  };
  const translated = () => {
    translate(root, replace);
    // Polls, because the texts that React changed may settle only after a moment.
    return expect.poll(() => root.textContent);
  };
  await translated().toBe('TWO WORDS AT REST');
  await settle();
  await show(<Page spoken="three" />);
  await translated().toBe('THREE WORDS AT REST');
  await settle();
  await show(<Page spoken="four" isLive />);
  await translated().toBe('LIVE FOUR WORDS!');
  await settle();
  await show(<Page spoken="five" />);
  await translated().toBe('FIVE WORDS AT REST');
  await settle();
  // The user switches back to the original language.
  for (const words of root.querySelectorAll('p > font')) words.replaceWith('original');
  // The `font` elements are gone now, and React must still manage to add the `b`.
  await show(<Page spoken="six" isLive />);
  expect(root.querySelector('b')).not.toBeNull();
  stop();
});
