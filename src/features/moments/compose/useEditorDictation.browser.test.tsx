import { useLayoutEffect } from 'react';
import { beforeAll, expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { firstTexts } from '#i18n/languages.ts';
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
  useLayoutEffect(() => {
    if (created) editor = created;
    dictate = target.onChange;
  });
  return <MarkdownEditor editor={created} />;
}

beforeAll(() => firstTexts);

test.each([
  ['Present:', 9, 'Present: Anna and Ben'],
  ['Present: today', 10, 'Present: Anna and Ben today'],
  ['Present:\\\ntoday', 10, 'Present:\nAnna and Ben today'],
  ['出席：', 4, '出席：Anna and Ben'],
])('puts spaces between dictated words and the text in "%s"', async (text, place, note) => {
  renderElement(<Note key={text} text={text} />);
  editor.commands.setTextSelection(place);
  for (const words of ['Anna', 'Anna and', 'Anna and Ben']) {
    dictate(words);
    await expect.poll(() => editor.getText()).toContain(words);
  }
  expect(editor.getText()).toBe(note);
});
