import Markdown from 'react-markdown';
import { markdownPlugins } from './markdownPlugins.ts';

const everyForm =
  '## One\n\n1. **Two** and [three](https://example.com)\n\n| Four |\n| - |\n| `5` |';

/**
 * Parses a sample text, so that the browser compiles the parser in advance. Otherwise, the first real text would block
 * the page during a recording.
 */
export const prepareMarkdown = (): void =>
  void Markdown({ children: everyForm, remarkPlugins: markdownPlugins });
