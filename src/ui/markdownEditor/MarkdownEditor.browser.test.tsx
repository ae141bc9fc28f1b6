/*
 * Runs the Markdown editor in a real browser and compares what it holds with the expected Markdown
 * after typing, pasting, copying and key presses. `open` mounts a fresh `Sample`, whose effect
 * puts the created editor into the shared variable `editor`, so a test has to call `open` before
 * it uses that variable. Typing goes through real key presses, while `paste` builds its own
 * clipboard event, so that a test can choose the exact HTML and plain text. The menu and the
 * toolbar appear with a delay, so their tests wait for elements instead of reading the page at
 * once.
 */
import { useLayoutEffect } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import '#ui/styles/styles.css';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import type { InlineMode } from './editorExtensions.ts';
import { focusEditorAtCaret } from './focusEditorAtCaret.ts';
import { MarkdownEditor } from './MarkdownEditor.tsx';
import { type MarkdownEditorHandle, useMarkdownEditor } from './useMarkdownEditor.ts';

/**
 * The editor that was opened last. `open` replaces it, so a test that opens twice must not keep
 * the earlier one.
 */
let editor: MarkdownEditorHandle;
const submitted = vi.fn();

interface SampleProps {
  markdown: string;
  inline?: InlineMode;
}

/**
 * Exists because the editor comes from a hook, which needs a component around it. It hands the
 * editor out to the tests.
 */
function Sample({ markdown, inline }: SampleProps) {
  const created = useMarkdownEditor({
    initialMarkdown: markdown,
    label: 'Notes',
    placeholder: 'Write here',
    inline,
    onSubmit: submitted,
  });
  // A layout effect runs while React commits the element, so `editor` is set by the time `open`
  // uses it. A normal effect could run later.
  useLayoutEffect(() => {
    if (created) editor = created;
  }, [created]);
  return <MarkdownEditor editor={created} inline={inline} />;
}

/**
 * Serves as the key of `Sample`. A new key makes React discard the old component and mount another
 * one, so a second `open` in the same test doesn't inherit the state of the first.
 */
let opened = 0;
function open(markdown: string, inline?: InlineMode): void {
  submitted.mockClear();
  renderElement(<Sample key={(opened += 1)} markdown={markdown} inline={inline} />);
  editor.commands.focus('end');
  // The command sets the focus only in the next frame, but the test may press the first key before.
  editor.view.focus();
}

/**
 * Pastes by dispatching an event. The browser inserts nothing for an event made by a script, so
 * the result comes from the editor's own paste handling.
 */
function paste(text: string, html = ''): void {
  const clipboardData = new DataTransfer();
  // Without HTML, the type is left out entirely, as when the user copies from a plain text editor.
  if (html) clipboardData.setData('text/html', html);
  clipboardData.setData('text/plain', text);
  const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true });
  editor.view.dom.dispatchEvent(event);
}

// Each case pairs Markdown with the text that the editor must show for it. HTML tags stay visible
// as text, while the definition `[1]: …` is hidden because a link uses it. Position 1 is the first
// place inside the first block, and `check` throws if the document breaks its schema.
test.each([
  ['Vec<T> and a<b and c>d', 'Vec<T> and a<b and c>d'],
  [
    '<details>\nMore\n</details>\n\n<script>go()</script>',
    '<details>\nMore\n</details><script>go()</script>',
  ],
  ['[Anna]: hello', '[Anna]: hello'],
  ['The [plan][1].\n\n[1]: https://a.example', 'The plan.'],
  ['![](https://a.example/b.png)\n\n>\n\n- >', 'https://a.example/b.png'],
])('shows all text that readers see, and lets the user edit there: %s', (markdown, text) => {
  open(markdown);
  expect(editor.view.dom.textContent).toBe(text);
  editor.commands.insertContentAt(1, 'More ');
  expect(editor.view.dom.textContent).toBe(`More ${text}`);
  expect(() => editor.state.doc.check()).not.toThrow();
});

/** Returns the distance between the checkbox of a task and its text, for either direction of the text. */
function boxToWords(task: HTMLElement): number {
  const words = document.createRange();
  // The text of a task may be in a paragraph or follow the checkbox directly, so both structures
  // are measured.
  words.selectNodeContents(task.querySelector('p') ?? task.querySelector('input')!.nextSibling!);
  const [box, text] = [task.querySelector('input')!, words].map((each) =>
    each.getBoundingClientRect(),
  );
  // Just one of the differences is positive if the boxes don't overlap. With a checkbox at 0–16
  // and text at 24–80, they are 8 and -80, so the result is 8. With the text on the left, the
  // second difference is the positive one. An overlap gives a negative result.
  return Math.max(text!.left - box!.right, box!.left - text!.right);
}

test.each(['- [ ] حليب\n- [ ] bread', '- [ ] bread\n- [ ] حليب'])(
  'shows the checkbox of a task next to its text, in the viewer and in the editor: %s',
  (tasks) => {
    for (const show of [
      open,
      (markdown: string) => renderElement(<MarkdownView label="Notes" markdown={markdown} />),
    ]) {
      show(tasks);
      const distances = page
        .getByRole('listitem')
        .elements()
        .map((task) => boxToWords(task as HTMLElement));
      // Without this check, an empty list would pass the next two, because `Math.max()` is
      // -Infinity and `Math.min()` is Infinity.
      expect(distances).toHaveLength(2);
      expect(Math.max(...distances)).toBeLessThan(20);
      expect(Math.min(...distances)).toBeGreaterThan(0);
    }
  },
);

test('keeps a picture from another server, but never loads the picture', async () => {
  open('![a tree](https://elsewhere.example/tree.png)');
  await expect.element(page.getByText('a tree')).toBeVisible();
  // The selector asks for a `src`, because that attribute is what makes the browser request the
  // picture.
  expect(document.querySelector('.vl-u2-md img[src]')).toBeNull();
  expect(editor.getMarkdown()).toBe('![a tree](https://elsewhere.example/tree.png)');
});

// The typed text is on the left, and the Markdown that must result is on the right. Markers become
// formatting after a Chinese character without a space, but after a Latin letter, as in
// `so**bold**`, they stay text and are escaped. File names such as `notes.md` must not become
// links. In the last case, `[[` is how `userEvent` writes a single `[`.
test.each([
  ['很**重要**的', '很**重要**的'],
  ['很~~重要~~', '很~~重要~~'],
  ['很`重`', '很`重`'],
  ['很 **重要**', '很 **重要**'],
  ['很** 重要**', '很\\*\\* 重要\\*\\*'],
  ['so**bold**', 'so\\*\\*bold\\*\\*'],
  ['so _one_, __two__ and *three*', 'so *one*, **two** and *three*'],
  ['Set _id here, then last_seen', 'Set \\_id here, then last_seen'],
  ['**kwargs and the other **options', '\\*\\*kwargs and the other \\*\\*options'],
  ['2 * 3 * 4', '2 * 3 * 4'],
  ['Read notes.md tomorrow.It is at a.py:12, ', 'Read notes.md tomorrow.It is at a.py:12,'],
  ['see a.org/b or http://b.py now', 'see [a.org/b](https://a.org/b) or <http://b.py> now'],
  ['at www.allegro.pl now', 'at [www.allegro.pl](https://www.allegro.pl) now'],
  ['https://a.example/b，谢谢 c', 'https\\://a.example/b，谢谢 c'],
  ['[[ ] one{Enter}', '- [ ] one'],
])('typing %s results in %s', async (typed, markdown) => {
  open('');
  await userEvent.keyboard(typed);
  expect(editor.getMarkdown()).toBe(markdown);
});

// Enter alone submits just in a heading, which has a single line. Elsewhere it begins a new line
// or paragraph, and submitting needs Ctrl or Cmd.
test.each<[InlineMode | undefined, string, number]>([
  [undefined, '{Enter}', 0],
  [undefined, '{ControlOrMeta>}{Enter}{/ControlOrMeta}', 1],
  ['item', '{Enter}', 0],
  ['item', '{Meta>}{Enter}{/Meta}', 1],
  ['heading', '{Enter}', 1],
])('in the mode %s, %s submits %i times', async (inline, keys, times) => {
  open('Text', inline);
  await userEvent.keyboard(keys);
  expect(submitted).toHaveBeenCalledTimes(times);
});

test('keeps a horizontal rule when the user types next to it', async () => {
  open('One\n\n---');
  focusEditorAtCaret(editor);
  await userEvent.keyboard('Two');
  expect(editor.getMarkdown()).toBe('One\n\n---\n\nTwo');
  // The paragraph `One` takes the positions 0 to 5: three letters and its two boundaries. So the
  // rule is the node at 5. Typing while it is selected must write into the paragraph below instead
  // of replacing the rule.
  editor.commands.setNodeSelection(5);
  await userEvent.keyboard('More ');
  expect(editor.getMarkdown()).toBe('One\n\n---\n\nMore Two');
});

test("doesn't submit on an Enter that confirms the text of an input method", () => {
  open('標題', 'heading');
  // Browsers report the key code 229 for a key that an input method is handling, although `key`
  // already says Enter.
  const event = { key: 'Enter', keyCode: 229, bubbles: true, cancelable: true };
  editor.view.dom.dispatchEvent(new KeyboardEvent('keydown', event));
  expect(submitted).not.toHaveBeenCalled();
});

test('treats a heading as plain text', () => {
  open('A **bold** plan', 'heading');
  paste(' # for\n\nall');
  // The `**` and `#` stay as characters. The space at the beginning of the pasted text is dropped,
  // and its two line breaks become one space, because a heading can't contain a second block.
  expect(editor.getText()).toBe('A **bold** plan# for all');
});

test('reads a pasted text as Markdown, or each line as a paragraph if the user pastes without formatting', async () => {
  open('');
  paste('## Plan\r\n* _one_');
  // The pasted markers `*` and `_` are kept, whereas a typed `_one_` is written as `*one*`.
  expect(editor.getMarkdown()).toBe('## Plan\n\n* _one_');

  open('');
  // A clipboard event doesn't say which keys are pressed. The editor knows about Shift from the
  // key events before it, so Shift has to be held during the paste.
  await userEvent.keyboard('{Shift>}');
  paste('# a\r\nb\n- c');
  await userEvent.keyboard('{/Shift}');
  expect(editor.getJSON().content).toMatchObject(
    ['# a', 'b', '- c'].map((text) => ({ type: 'paragraph', content: [{ text }] })),
  );
});

// These texts contain markers without a partner, a footnote and `~~` with spaces inside, which a
// round trip through the editor could easily escape or rewrite.
test.each([
  'Set _id here. Then look at last_seen, too.',
  '**kwargs and the other **options',
  'Tides[^1]\n\n[^1]: See https://a.example/_x_ and ~~ here ~~',
  'It `is` so',
])('keeps a pasted text as it is: %s', (text) => {
  open('');
  paste(text);
  expect(editor.getMarkdown()).toBe(text);
});

/**
 * Builds a list item the way Word puts it on the clipboard: as a paragraph whose style holds the
 * level, with the bullet or number as ordinary text in a span marked `Ignore`.
 */
const wordItem = (level: number, sign: string, text: string) =>
  `<p style='mso-list:l0 level${level} lfo1'><span style='mso-list:Ignore'>${sign}</span>${text}</p>`;

// The nesting must follow the relative levels: a step from level 1 to 3 gives one inner list, and
// a list that begins at level 2 becomes an outer one. A label such as `7.1.` or `§ 1` has no
// equivalent in a Markdown list, so it stays as text in a paragraph, and the list after it goes on
// with its own number, here 8.
test.each([
  [
    'with inner lists',
    [
      wordItem(1, '1.', 'Pack'),
      wordItem(2, '·', 'the lathe'),
      wordItem(2, '·', 'tools'),
      wordItem(1, '2.', 'Move'),
    ],
    '1. Pack\n   - the lathe\n   - tools\n2. Move',
  ],
  [
    'that was an inner list',
    [wordItem(2, '·', 'the lathe'), wordItem(2, '·', 'tools')],
    '- the lathe\n- tools',
  ],
  [
    'that skips a level',
    [wordItem(1, '·', 'Pack'), wordItem(3, '·', 'the lathe'), wordItem(3, '·', 'tools')],
    '- Pack\n  - the lathe\n  - tools',
  ],
  [
    'that begins with 7 and contains clauses',
    [
      wordItem(1, '7.<span>&nbsp;&nbsp;</span>', 'Rent'),
      wordItem(2, '7.1.<span>&nbsp;&nbsp;</span>', 'Heating'),
      wordItem(1, '8.', 'Pets'),
      wordItem(1, '9.', 'Keys'),
    ],
    '7. Rent\n\n7.1. Heating\n\n8. Pets\n9. Keys',
  ],
  [
    'whose labels are more than numbers',
    [wordItem(1, '§ 1', 'Rent'), wordItem(1, '二、', 'Pets')],
    '§ 1 Rent\n\n二、 Pets',
  ],
])('pastes a list from a word processor %s as a list', (_kind, items, markdown) => {
  open('');
  paste('unused', `<p>Plan</p>${items.join('\n')}<p>Done</p>`);
  expect(editor.getMarkdown()).toBe(`Plan\n\n${markdown}\n\nDone`);
});

test('pastes lists and headings in table cells as lines, and replaces merged cells with empty ones', () => {
  open('');
  // The first row has two cells, one of them spanning two columns, and the second row has three.
  // The merged cell must become `Needs` and an empty cell, so that both rows have three columns.
  const rows = [
    '<td><h3>Part</h3></td><td colspan=2>Needs</td>',
    '<td>Wheel</td><td><ul><li><p>oak</p></li><li>iron</li></ul></td><td>soon</td>',
  ];
  paste('unused', `<table>${rows.map((row) => `<tr>${row}</tr>`).join('')}</table>`);
  expect(editor.getMarkdown()).toBe(
    '| Part | Needs | |\n| - | - | - |\n| Wheel | - oak<br>- iron | soon |',
  );
});

test.each([
  ['', '<ul><li>x</li><li><b>y</b></li></ul>', 'x<br>**y** one'],
  ['# x\n\n*y*\nz', '', 'x<br>*y*<br>z one'],
  ['', '<table><tr><td>x</td></tr></table>', 'x'],
  ['| x |\n| - |\n\ny', '', 'x<br>y one'],
  ['24. Dezember', '', '24. Dezember one'],
  ['7. x\n8. y', '', '7. x<br>8. y one'],
  ['', '<ol start="7"><li>x</li><li>y</li></ol>', '7. x<br>8. y one'],
])('keeps pasted content inside its table cell: %s%s', (text, html, cell) => {
  open('| one | two |\n| - | - |');
  // Puts the caret before a new space at the beginning of the cell, so the old text follows as `
  // one` and shows whether the paste kept it. The exception is the pasted table with one cell,
  // which replaces the content: the result is `x`.
  editor.chain().focus('start').insertContent(' ').focus('start').run();
  paste(text, html);
  expect(editor.getMarkdown()).toBe(`| ${cell} | two |\n| - | - |`);
});

test.each([
  ['', '| x |\n| - |\n| y |', ''],
  ['One', 'unused', '<table><tr><th>x</th></tr><tr><td>y</td></tr></table>'],
])(
  'text that is typed after pasting a table stands below the table',
  async (before, text, html) => {
    open(before);
    paste(text, html);
    // An empty `before` makes the whole inner expression empty, so the expected text then begins
    // with the table itself.
    const table = `${before && `${before}\n\n`}| x |\n| - |\n| y |`;
    expect(editor.getMarkdown()).toBe(table);
    await userEvent.keyboard('Two');
    expect(editor.getMarkdown()).toBe(`${table}\n\nTwo`);
  },
);

test.each([
  ['https://a.example/b', 'で見て', 'https://a.example/bで見て'],
  ['[plan](https://a.example)', 's', '[plan](https://a.example)s'],
])("typing after the pasted link %s doesn't continue the link", async (link, typed, markdown) => {
  open('');
  paste(link);
  await userEvent.keyboard(typed);
  expect(editor.getMarkdown()).toBe(markdown);
});

test('removes a pasted table that is only used for layout, but keeps its text and caption', () => {
  open('');
  // A table with a single cell counts as layout here. Its heading must stay a heading, unlike a
  // heading in a real table, which becomes plain text.
  paste('unused', '<table><caption>Plan</caption><tr><td><h2>Move</h2></td></tr></table>');
  expect(editor.getMarkdown()).toBe('Plan\n\n## Move');
});

test('keeps the unused address of a link hidden when the user types below it', async () => {
  open('One\n\n[plan]: https://a.example');
  await userEvent.keyboard('{Enter}Two');
  expect(editor.getMarkdown()).toBe('One\n\n[plan]: https://a.example\n\nTwo');
});

test('copies several blocks as Markdown, but a part of a line as plain text', () => {
  const text = '# Plan #1\n\n- a_b *now*\n- [here](https://a.example)\n\n```\n\\(x\\)\n```';
  open(text);
  // Asks the editor for the text it would put on the clipboard, so the test doesn't depend on
  // access to the system clipboard.
  const copied = () => editor.view.serializeForClipboard(editor.state.selection.content()).text;
  editor.commands.selectAll();
  expect(copied()).toBe(text);
  // The heading `Plan #1` takes the positions 0 to 9. The list, its item and its paragraph open at
  // 9, 10 and 11, so the text `a_b now` lies between 12 and 19.
  editor.commands.setTextSelection({ from: 12, to: 19 });
  expect(copied()).toBe('a_b now');
});

test('pastes pictures that were cut out of the text', () => {
  const text =
    'A ![dot](data:image/gif;base64,R0lGODlhAQABAAAAACw=) and ![tree](https://a.example/b "T")';
  open(text);
  editor.commands.selectAll();
  // Imitates cutting: the HTML is taken from the selection before the selection is deleted, and
  // then pasted. The address, the description and the title must survive this way through HTML.
  const { dom } = editor.view.serializeForClipboard(editor.state.selection.content());
  editor.commands.deleteSelection();
  paste('unused', dom.innerHTML);
  expect(editor.getMarkdown()).toBe(text);
});

test('keeps the caret when a picture from a web page is pasted', () => {
  open('Start');
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/html', '<img src="https://a.example/b.png">');
  // When a picture is copied from a web page, the clipboard can hold both its HTML and an image
  // file, so the event offers both.
  clipboardData.items.add(new File(['x'], 'b.png', { type: 'image/png' }));
  const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true });
  editor.view.dom.dispatchEvent(event);
  // Without a selection, browsers write at the beginning of the text.
  expect(getSelection()?.rangeCount).toBe(1);
});

test('does nothing on redo if there is nothing to redo', () => {
  open('');
  editor.commands.insertContent('Plan');
  // macOS reports a lowercase letter although Shift is pressed.
  const keys = { key: 'z', keyCode: 90, ctrlKey: true, shiftKey: true, bubbles: true };
  // If redo left this key unhandled, ProseMirror's keymap would try it again without Shift. That
  // is undo, which would remove `Plan`.
  editor.view.dom.dispatchEvent(new KeyboardEvent('keydown', { ...keys, cancelable: true }));
  expect(editor.getText()).toBe('Plan');
});

test.each<[InlineMode, string, string]>([
  ['item', '<ul><li>one</li><li><b>two</b></li></ul>', 'Start one\n**two**'],
  ['heading', '<h2>one</h2><p>two</p>', 'Start one two'],
  ['heading', '<table><tr><td>one</td><td>two</td></tr></table>', 'Start one two'],
])('in the mode %s, pastes all of %s', (inline, html, markdown) => {
  open('Start', inline);
  // The space is inserted afterwards, because Markdown drops a space at the end of a line.
  editor.commands.insertContent(' ');
  paste('unused', html);
  // A line break can be written as two spaces before the newline. Removing them lets the expected
  // text stay readable.
  expect(editor.getMarkdown().replace('  \n', '\n').trim()).toBe(markdown);
});

/**
 * A locator searches the page anew at each use, so it can be created before a menu exists.
 */
const menu = page.getByRole('listbox');

test.each([
  ['- one\n- two'],
  ['1. one\n2. two'],
  ['[ ] one\n[ ] two', '- [ ] one\n- [ ] two'],
  ['- one\n- [ ] two\n- [x] three'],
  ['1. [x] one\n2. [ ] two'],
])(
  'continues the same list when the user types a marker for each item: %s',
  async (typed, list = typed) => {
    open('');
    // `[` begins a key name in `userEvent`, so it is doubled to type one. The user types a marker
    // on each line although Enter has already begun the next item, and this must not result in a
    // nested list.
    await userEvent.keyboard(typed.replaceAll('[', '[[').replaceAll('\n', '{Enter}'));
    expect(editor.getMarkdown()).toBe(list);
  },
);

test('the user leaves a table at the end of the text with an empty line', async () => {
  const table = '| **Tide** | Time |\n| - | -: |\n| High | |';
  open(table);
  // The caret starts in the last, empty cell. The expected text shows that the key presses leave
  // no additional row in the table.
  await userEvent.keyboard('{Enter}{Enter}Below');
  expect(editor.getMarkdown()).toBe(`${table}\n\nBelow`);
});

test('opens a menu of blocks after a "/", until the user dismisses the menu', async () => {
  open('');
  await userEvent.keyboard('/h');
  await expect.element(menu.getByRole('option', { name: 'Heading 3' })).toBeVisible();
  await userEvent.keyboard('{Escape}e');
  await expect.element(menu).not.toBeInTheDocument();
  // Deletes `e`, `h` and `/`. Without the slash the menu forgets that it was dismissed, so the
  // next `/` opens it again with the full list.
  await userEvent.keyboard('{Backspace}{Backspace}{Backspace}/');
  await expect.poll(() => menu.getByRole('option').elements().length).toBe(10);
  // The choice moves from 0 to 9 and 8, then to 9, 0 and 1, so it wraps around in both directions.
  // Enter applies the second of the ten blocks, the heading that `# Plan` shows.
  await userEvent.keyboard('{ArrowUp}{ArrowUp}{ArrowDown}{ArrowDown}{ArrowDown}{Enter}Plan');
  expect(editor.getMarkdown()).toBe('# Plan');
});

test('opens the menu above the text if there is no room below', async () => {
  open('');
  const { dom } = editor.view;
  // Pushes the editor down until about 60 pixels are left below its top, too few for the menu.
  dom.style.marginTop = `${innerHeight - 60}px`;
  await userEvent.keyboard('/');
  const bottom = () => menu.element().getBoundingClientRect().bottom;
  await expect.poll(bottom).toBeLessThan(dom.getBoundingClientRect().top + 4);
});

test.each(['/ ', '//', '/qqq', `/${'h'.repeat(25)}`, 'a /'])(
  'opens no menu after %s',
  async (typed) => {
    open('');
    await userEvent.keyboard('/');
    // Waits until the menu has been open once. Otherwise its absence below could just mean that it
    // had not appeared yet.
    await expect.element(menu).toBeVisible();
    await userEvent.keyboard(`{Backspace}${typed}`);
    await expect.element(menu).not.toBeInTheDocument();
    await userEvent.keyboard('{Enter}');
    // Without a menu, Enter must reach the editor and split the paragraph, which gives two blocks.
    expect(editor.state.doc.childCount).toBe(2);
  },
);

const toolbar = page.getByRole('toolbar');

test('formats and links a selection, but has no toolbar for spaces or code', async () => {
  open('Some text   here\n\n```\ncode\n```');
  editor.commands.setTextSelection({ from: 6, to: 10 });
  await toolbar.getByRole('button', { name: 'Bold' }).click();
  await expect
    .element(toolbar.getByRole('button', { name: 'Bold' }))
    .toHaveAttribute('aria-pressed', 'true');
  await toolbar.getByRole('button', { name: 'Link' }).click();
  const field = page.getByRole('textbox', { name: 'Link address' });
  // Types without clicking the field first, so this also checks that the form takes the focus. The
  // address is refused because of `ftp:`, and the form stays open for a correction.
  await userEvent.keyboard('ftp://example.org{Enter}');
  await expect.element(field).toHaveAttribute('aria-invalid', 'true');
  await field.fill('example.org');
  await userEvent.keyboard('{Enter}');
  await expect.element(field).not.toBeInTheDocument();
  expect(editor.getMarkdown()).toContain('Some [**text**](https://example.org)');

  // The positions 11 to 13 are two of the spaces before `here`. The paragraph ends at 18, so 19 to
  // 22 are the first three letters of the code block.
  for (const selection of [
    { from: 11, to: 13 },
    { from: 19, to: 22 },
  ]) {
    // Selects `Some` first, so that the toolbar is visible and its disappearance can be observed.
    editor.chain().focus().setTextSelection({ from: 1, to: 5 }).run();
    await expect.element(toolbar).toBeVisible();
    editor.commands.setTextSelection(selection);
    await expect.element(toolbar).not.toBeInTheDocument();
  }
});

test('shows a hint about "/" in an empty paragraph, and a placeholder in an empty document', async () => {
  // The hint and the placeholder are drawn with CSS, so they are not in the text of the page and
  // have to be read from the computed style.
  const shown = (selector: string) =>
    getComputedStyle(document.querySelector(selector)!, '::before').content;
  open('');
  expect(document.querySelector('.vl-u2-md__hint')).toBeNull();
  expect(shown('.vl-u2-md__doc')).toBe('"Write here"');
  open('One\n\n\n\nTwo');
  // `One` takes the positions 0 to 5, so 6 is inside the empty paragraph that follows.
  editor.commands.setTextSelection(6);
  await expect.poll(() => shown('.vl-u2-md__hint')).toContain('insert a block');
});
