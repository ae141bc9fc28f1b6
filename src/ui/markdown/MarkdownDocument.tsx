import { drawMarkdown, type MarkdownAdditions, markdownOptions } from './drawMarkdown.tsx';
import { WindowedMarkdown } from './WindowedMarkdown.tsx';

export interface MarkdownDocumentProps extends MarkdownAdditions {
  markdown: string;
  /** Of a long text, only what is near the view is in the page. A click could not be placed in all of it then. */
  windowed?: boolean;
}

export function MarkdownDocument({
  markdown,
  windowed = false,
  ...additions
}: MarkdownDocumentProps) {
  if (!windowed) return drawMarkdown(markdown, additions);
  return <WindowedMarkdown {...markdownOptions(additions)}>{markdown}</WindowedMarkdown>;
}
