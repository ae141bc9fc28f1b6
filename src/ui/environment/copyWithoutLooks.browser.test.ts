/*
 * Selects part of a page, fires a synthetic `copy` event at it and compares the HTML that the
 * listener puts on the clipboard. The tests share `copied`, which replaces the page each time. A
 * result of undefined means that the listener didn't cancel the event, so the browser would do the
 * copying.
 */
import { expect, test } from 'vitest';
import { copyWithoutLooks } from './copyWithoutLooks.ts';

copyWithoutLooks();

/**
 * Selects the text from `first` to `last` and fires `copy`. Returns the copied HTML, or undefined if the event is left
 * to the browser.
 */
function copied(html: string, first: string, last = first) {
  document.body.innerHTML = html;
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  const find = (words: string): Text => {
    // The walker goes on from where it last stopped, so `last` must come after `first` in the
    // page. If the words are missing, `nextNode` returns null and the next line throws.
    const text = texts.nextNode() as Text;
    return text.data.includes(words) ? text : find(words);
  };
  const start = find(first);
  const end = first === last ? start : find(last);
  const { data } = end;
  getSelection()!.setBaseAndExtent(
    start,
    start.data.indexOf(first),
    end,
    data.indexOf(last) + last.length,
  );
  const clipboardData = new DataTransfer();
  const event = new ClipboardEvent('copy', { clipboardData, bubbles: true, cancelable: true });
  start.parentElement!.dispatchEvent(event);
  return event.defaultPrevented ? clipboardData.getData('text/html') : undefined;
}

/**
 * The time can't be selected and the icon isn't an HTML element, so neither may appear in the
 * copy. The name comes before the text, so a selection that starts at "morning." has no name in
 * its first row, but has one in its second.
 */
const row = (time: string, words: string) =>
  `<section class="row" style="display: grid; grid-template-columns: 56px 1fr; color: white; background: black">
    <button style="user-select: none">${time}</button><div><b>Mara</b><svg><text>icon</text></svg><p>${words}</p></div></section>`;

test.each([
  [
    'lines without the columns, colours and icons of the page',
    row('0:08', 'Good morning.') + row('0:16', 'And a good evening.'),
    ['morning.', 'And a good'],
    '<section><div><p>morning.</p></div></section><section><div><b>Mara</b><p>And a good</p></div></section>',
  ],
  [
    'rows of a table as a table, with whole addresses',
    '<table class="wide"><tbody><tr><td colspan="2"><a href="/moments/5">Tides</a></td></tr><tr><td>High</td><td></td></tr></tbody></table>',
    ['Tides', 'High'],
    `<table><tbody><tr><td colspan="2"><a href="${location.origin}/moments/5">Tides</a></td></tr><tr><td>High</td></tr></tbody></table>`,
  ],
  [
    'items with their numbers',
    '<ol start="6"><li>Rent</li><li>Pets</li><li>Keys</li></ol>',
    ['Pets', 'Keys'],
    '<ol start="7"><li>Pets</li><li>Keys</li></ol>',
  ],
  ['a word of a list as a word', '<ul><li>One high tide</li></ul>', ['high'], 'high'],
])('copies %s', (_, html, [first, last], expected) => {
  // Computed styles, such as the weight of a `b`, and the line breaks in the markup of `row` would
  // only clutter the comparison.
  expect(copied(html, first!, last)?.replace(/ style="[^"]*"|\s*\n\s*/g, '')).toBe(expected);
});

test('keeps the line breaks of a note, whether one text or several elements are selected', () => {
  const note = '<p style="white-space: pre-line">Milk\nBread and <b>butter</b></p>';
  // The first selection lies within one text node, the second spans the paragraph. `htmlOf` finds
  // the `white-space` style differently for each.
  for (const [first, last] of [['Milk\nBread'], ['Milk', 'butter']]) {
    const pasted = document.createElement('div');
    pasted.innerHTML = copied(note, first!, last)!;
    // `innerText` shows line breaks as they are rendered, so the copy must be in the document.
    document.body.replaceChildren(pasted);
    expect(pasted.innerText).toMatch(/^Milk\nBread/);
  }
});

test('leaves text that is copied inside an editor to that editor', () => {
  expect(copied('<div contenteditable="true">A draft</div>', 'draft')).toBeUndefined();
});
