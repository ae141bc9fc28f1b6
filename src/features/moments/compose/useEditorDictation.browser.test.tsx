/*
 * Checks where dictated text lands in the Markdown editor and which spaces appear around it. The
 * first test presses the real dictation button after signing in to the test service, while the
 * second calls the change callback directly with growing texts. `Note` exposes its editor and
 * callback through module variables, so a test must render it before using them.
 */
import { useLayoutEffect } from 'react';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { VoiceDictationButton } from '#features/dictation/VoiceDictationButton.tsx';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { MarkdownEditor } from '#ui/markdownEditor/MarkdownEditor.tsx';
import {
  type MarkdownEditorHandle,
  useMarkdownEditor,
} from '#ui/markdownEditor/useMarkdownEditor.ts';
import { useEditorDictation } from './useEditorDictation.ts';

let editor: MarkdownEditorHandle;
let dictate: (text: string) => void;

function Note({ text }: { text: string }) {
  const created = useMarkdownEditor({ initialMarkdown: text, label: 'Note' });
  const { target } = useEditorDictation(created);
  // Without a dependency list this runs after every render, so `dictate` knows the length of the
  // words last written and replaces them.
  useLayoutEffect(() => {
    if (created) editor = created;
    dictate = target.onChange;
  });
  return (
    <>
      <MarkdownEditor editor={created} />
      <VoiceDictationButton scene="note" {...target} />
    </>
  );
}

test('each dictation begins at the caret, and replaces nothing', async () => {
  await service.reset();
  storeTokens(await service.signIn());
  resetSession();
  renderElement(<Note text="The patient came on Monday" />);
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  async function dictateAt(place: number): Promise<string> {
    editor.commands.setTextSelection(place);
    const before = editor.getText();
    await press('Dictate');
    await expect.poll(() => editor.getText()).not.toBe(before);
    await press('Finish dictation');
    await expect
      .element(page.getByRole('button', { name: 'Back to the exact words' }))
      .toBeVisible();
    return editor.getText();
  }
  // Positions count from 1 at the start of the paragraph: the text has 26 characters, so 27 is its
  // end, and 21 is just before "Monday". The second pattern also expects the first dictation to
  // remain after "Monday".
  expect(await dictateAt(27)).toMatch(/^The patient came on Monday \S/);
  expect(await dictateAt(21)).toMatch(/^The patient came on \S.* Monday \S/);
});

test.each([
  ['Present:', 9, 'Present: Anna and Ben'],
  ['are present', 1, 'Anna and Ben are present'],
  ['Present: today', 10, 'Present: Anna and Ben today'],
  ['Present:\\\ntoday', 10, 'Present:\nAnna and Ben today'],
  ['出席：', 4, '出席：Anna and Ben'],
])('puts spaces between dictated words and the text in "%s"', async (text, place, note) => {
  renderElement(<Note key={text} text={text} />);
  editor.commands.setTextSelection(place);
  for (const words of ['Anna', 'Anna and', 'Anna and Ben']) {
    // Each call passes the whole text so far, so "Anna and" must replace "Anna".
    dictate(words);
    await expect.poll(() => editor.getText()).toContain(words);
  }
  expect(editor.getText()).toBe(note);
});
