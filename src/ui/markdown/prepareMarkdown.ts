import Markdown from 'react-markdown';
import { markdownPlugins } from './markdownPlugins.ts';

const everyForm =
  '## One\n\n1. **Two** and [three](https://example.com)\n\n| Four |\n| - |\n| `5` |';

/** Reads a text that nobody sees: the first one compiles the reader, which would hold up a recording. */
export const prepareMarkdown = (): void =>
  void Markdown({ children: everyForm, remarkPlugins: markdownPlugins });
