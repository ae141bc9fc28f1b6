/*
 * Types and pastes into a real editor in the browser, and checks that numbers, dates and signs
 * stay as the user meant them. A test first calls open, which mounts an editor and puts it in a
 * shared variable that the other helpers use. It then types or pastes, and compares either the
 * visible lines or the Markdown. Comparing lines with expectLines also saves and reopens the text,
 * which replaces the shared editor.
 */
import { useLayoutEffect } from 'react';
import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import '#ui/styles/styles.css';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { MarkdownEditor } from './MarkdownEditor.tsx';
import { writeMarkdown } from './markdownWriter.ts';
import { type MarkdownEditorHandle, useMarkdownEditor } from './useMarkdownEditor.ts';

let editor: MarkdownEditorHandle;

function Sample({ markdown }: { markdown: string }) {
  const created = useMarkdownEditor({ initialMarkdown: markdown, label: 'Notes' });
  // A layout effect runs as part of the React commit, so the variable is set early enough for
  // open, which uses the editor straight after rendering.
  useLayoutEffect(() => {
    if (created) editor = created;
  }, [created]);
  return <MarkdownEditor editor={created} />;
}

let opened = 0;
function open(markdown: string): void {
  // A new key makes React mount a new Sample. With the same key, React could keep the old
  // component and its editor, which already has its initial text.
  renderElement(<Sample key={(opened += 1)} markdown={markdown} />);
  editor.view.focus();
  editor.commands.setTextSelection(editor.state.doc.content.size);
}

/**
 * The browser inserts nothing itself for an event made by a script, so any change comes from the
 * paste handling of the editor. Without HTML, the clipboard holds only plain text.
 */
function paste(text: string, html = ''): void {
  const clipboardData = new DataTransfer();
  if (html) clipboardData.setData('text/html', html);
  clipboardData.setData('text/plain', text);
  const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true });
  editor.view.dom.dispatchEvent(event);
}

/** Returns the lines of a text as a reader sees them, including the numbers and bullets of lists. */
function linesIn(text: Element): string[] {
  // Signs are added to a copy, because the editor would notice changes to its own DOM.
  const copy = text.cloneNode(true) as HTMLElement;
  // These labels are only for screen readers.
  for (const label of copy.querySelectorAll('label')) label.remove();
  for (const item of copy.querySelectorAll('li')) {
    const list = item.parentElement!;
    const place = [...list.children].indexOf(item);
    // The browser draws list numbers outside the text, so innerText lacks them. In a list that
    // starts at 3, the second item has place 1 and gets "4. ". The sign goes into the first
    // paragraph, if there is one, to stay on the same line as its text.
    const sign = list instanceof HTMLOListElement ? `${list.start + place}. ` : '• ';
    (item.querySelector(':scope > p:first-child, :scope > div > p:first-child') ?? item).prepend(
      sign,
    );
  }
  // innerText has line breaks between blocks only if the element is rendered, so the copy must be
  // in the page for a moment.
  document.body.append(copy);
  const lines = copy.innerText.split('\n').map((line) => line.replaceAll(/\s+/g, ' ').trim());
  copy.remove();
  return lines.filter(Boolean);
}

const written = () => linesIn(editor.view.dom);
const read = (markdown: string) =>
  linesIn(renderElement(<MarkdownView label="Notes" markdown={markdown} />));

/**
 * Expects the editor to show these lines, also after the text was saved and opened again. Checks both the kept source
 * and newly written blocks.
 */
function expectLines(lines: string[]): void {
  expect(written()).toEqual(lines);
  // Both texts are produced before the loop begins, so they come from the tested document,
  // although open replaces the editor in each round.
  for (const markdown of [editor.getMarkdown(), writeMarkdown(editor.state.doc.children)]) {
    expect(read(markdown), markdown).toEqual(lines);
    open(markdown);
    expect(written(), markdown).toEqual(lines);
  }
}

// In "1. Rent{Enter}2. 12. 2025 pay", the typed "2. " is removed at first, because the item
// already shows 2. When "12. " follows at the same place, the number is part of a date, so "2. "
// is put back. The list remains because it has two items.
test.each([
  ['2. Budget{Enter}5. Staff', ['2. Budget', '5. Staff']],
  ['2025. 1. 6. 회의', ['2025. 1. 6. 회의']],
  ['1. 1. 2026 Neujahr{Enter}2. 1. 2026 Arbeit', ['1. 1. 2026 Neujahr', '2. 1. 2026 Arbeit']],
  ['1. Mai{Enter}1. Juni: Anna{Enter}6. Juni', ['1. Mai', '1. Juni: Anna', '6. Juni']],
  ['1. Rent{Enter}31. 12. 2025 pay', ['1. Rent', '2. 31. 12. 2025 pay']],
  ['1. Anna{Enter}2. Ben{Enter}Carl', ['1. Anna', '2. Ben', '3. Carl']],
  ['# 2026{Shift>}{Enter}{/Shift}{Enter}{Enter}Plan', ['2026', 'Plan']],
  ['1. Rent{Enter}2. 12. 2025 pay', ['1. Rent', '2. 2. 12. 2025 pay']],
  ['1. Anna{Enter}1. Ben', ['1. Anna', '2. 1. Ben']],
  ['- 5 °C{Enter}24. Dezember', ['• 5 °C', '• 24. Dezember']],
  ['1. Anna{Enter}2. Ben{Shift>}{Home}{/Shift}{Delete}2. Carl', ['1. Anna', '2. Carl']],
  ['M. Dupont appelle', ['M. Dupont appelle']],
  ['Wie geht`s, was gibt`s? (`ls`)', ['Wie geht`s, was gibt`s? (ls)']],
  ['1. One{Enter}{Enter}{Enter}1. Two', ['1. One', '1. Two']],
  ['*21*0171#, *W*ork, _a_b', ['*21*0171#, Work, _a_b']],
])('keeps the typed text: %s', async (keys, lines) => {
  open('');
  await userEvent.keyboard(keys);
  expectLines(lines);
});

const nothing = '';
const sentence = 'Present:';

// A single line that begins with a number other than 1 is pasted as part of a line, so "24.
// Dezember" stays text. After "2.", the pasted "2. Ben" loses its number, because the item has the
// same one. Several lines are read as blocks: "5. Ben" and "6. Carl" join the list after "1. Anna"
// as 2 and 3.
test.each([
  [nothing, 'M. Dupont appelle', ['M. Dupont appelle']],
  [nothing, 'D. Juan', ['D. Juan']],
  [nothing, 'OK. See you', ['OK. See you']],
  [nothing, '24. Dezember', ['24. Dezember']],
  [sentence, 'OK. See you', ['Present:OK. See you']],
  [sentence, '1. Anna\n2. Ben', ['Present:', '1. Anna', '2. Ben']],
  [
    nothing,
    '2025. 1. 6. 회의\n2025. 1. 8. 발표\n2025. 2. 3. 마감',
    ['2025. 1. 6. 회의', '2025. 1. 8. 발표', '2025. 2. 3. 마감'],
  ],
  ['1. Anna\n2.', '2. Ben', ['1. Anna', '2. Ben']],
  ['1. Anna', '5. Ben\n6. Carl', ['1. Anna', '2. Ben', '3. Carl']],
  ['24. Dezember', '\n31. Dezember', ['24. Dezember', '31. Dezember']],
  [nothing, '2. Budget\n5. Staff', ['2. Budget', '5. Staff']],
  [sentence, '2*π*r = 24', ['Present:2*π*r = 24']],
  [sentence, '\\\\nas01\\Projekte\\_alt', ['Present:\\\\nas01\\Projekte\\_alt']],
  [nothing, '\\\\nas01\\Projekte\\_alt', ['\\\\nas01\\Projekte\\_alt']],
  [nothing, 'D:\\_Archiv', ['D:\\_Archiv']],
  [sentence, ' > 50', ['Present: > 50']],
  [sentence, '- 5 °C', ['Present:- 5 °C']],
  [nothing, 'Kund*innen und Kolleg*innen, *so*', ['Kund*innen und Kolleg*innen, so']],
  [nothing, '*21*0171#, **W**ork', ['*21*0171#, Work']],
  [sentence, 'Anna <anna@example.com>', ['Present:Anna <anna@example.com>']],
  [nothing, '很**重要**的API**很**慢', ['很重要的API很慢']],
  [nothing, 'Plan\n  1. + Anna\n  3. Ben', ['Plan', '1. + Anna', '3. Ben']],
  [nothing, '1) Anna\n2) Ben\n   - Carl', ['1. Anna', '2. Ben', '• Carl']],
  [nothing, '3. Anna\n\n   More\n\n4. Ben', ['3. Anna', 'More', '4. Ben']],
])('pastes after "%s": %s', (before, text, lines) => {
  open(before);
  paste(text);
  expectLines(lines);
});

test.each([
  ['- Carl\n  - Dan', '- Anna\n  - Eve\n- Ben', '- Anna\n  - Eve\n- Ben\n- Carl\n  - Dan'],
  ['3. Carl', '1. Anna\n2. Ben', '3. Anna\n4. Ben\n5. Carl'],
  ['- [ ] Carl', '- [ ] Anna\n- [x] Ben', '- [ ] Anna\n- [x] Ben\n- [ ] Carl'],
])('pastes items before the text of "%s": %s', (before, text, after) => {
  open(before);
  // The list, the item and the paragraph each take up one position before the text, so 3 is just
  // before its first letter.
  editor.commands.setTextSelection(3);
  paste(text);
  // Compares Markdown, because linesIn shows neither nesting nor whether a task is done.
  expect(editor.getMarkdown()).toBe(after);
});

test('keeps the numbers of items that are copied from the middle of a list', () => {
  open('6. Rent\n7. Pets\n8. Keys');
  // Position 11 is just before "Pets": the text "Rent" begins at 3 and ends at 7, and four borders
  // of paragraphs and items follow.
  editor.commands.setTextSelection({ from: 11, to: editor.state.doc.content.size });
  const { dom, text } = editor.view.serializeForClipboard(editor.state.selection.content());
  expect(text).toBe('7. Pets\n8. Keys');
  open(sentence);
  paste('unused', dom.innerHTML);
  expectLines(['Present:', '7. Pets', '8. Keys']);
});

test.each([
  [sentence, '<ol><li>Anna</li><li>Ben</li></ol>', ['Present:', '1. Anna', '2. Ben']],
  [
    '- Plan',
    '<ul><li>Anna</li><li>Ben</li></ul><table><tr><td>1</td></tr><tr><td>2</td></tr></table>',
    ['• Plan', '• Anna', '• Ben', '1', '2'],
  ],
  [nothing, '<p>10<sup>6</sup>, the 1<sup>st</sup></p>', ['10⁶, the 1st']],
])('pastes HTML after "%s": %s', (before, html, lines) => {
  open(before);
  // The plain text would show up in the lines if the editor used it instead of the HTML.
  paste('unused', html);
  expectLines(lines);
});

// Both tasks would get the same "• " in linesIn, so only the Markdown shows that the state of each
// checkbox was kept.
test('keeps whether a task is done when it is copied from a web page', () => {
  const boxes = ['<input type="checkbox" checked>', '<input type="checkbox">'];
  open(nothing);
  paste('unused', `<ul>${boxes.map((box) => `<li>${box} Rent</li>`).join('')}</ul>`);
  expect(editor.getMarkdown()).toBe('- [x] Rent\n- [ ] Rent');
});
