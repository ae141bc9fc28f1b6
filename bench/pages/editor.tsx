/*
 * Shows the Markdown editor with a generated text, whose rough length in characters comes from the
 * address.
 */
import { createRoot } from 'react-dom/client';
import { MarkdownEditor } from '#ui/markdownEditor/MarkdownEditor.tsx';
import { useMarkdownEditor } from '#ui/markdownEditor/useMarkdownEditor.ts';

const paragraph = 'Everybody agreed to **look at the numbers** again before the next meeting. ';
const length = Number(new URLSearchParams(location.search).get('editor'));
/**
 * A part has a little under 500 characters, so `?editor=50000` gives 100 parts and `?editor=500` a
 * single one.
 */
const document = Array.from(
  { length: length / 500 },
  (_, index) => `## Part ${index}\n\n${paragraph.repeat(6)}`,
);

function Editor() {
  const editor = useMarkdownEditor({ initialMarkdown: document.join('\n\n'), label: 'Summary' });
  return <MarkdownEditor editor={editor} />;
}

createRoot(window.document.getElementById('root')!).render(<Editor />);
