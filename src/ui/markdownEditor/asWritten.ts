import { Mark } from '@tiptap/core';

/** Text that is Markdown itself, as footnotes are: the editor shows and keeps it as it stands. */
export const AsWritten = Mark.create({
  name: 'asWritten',
  inclusive: false,
  parseHTML: () => [{ tag: 'span[data-as-written]' }],
  renderHTML: () => ['span', { 'data-as-written': '' }, 0],
});
