import { drawMarkdown, type MarkdownAdditions, markdownOptions } from './drawMarkdown.tsx';
import { WindowedMarkdown } from './WindowedMarkdown.tsx';

export interface MarkdownDocumentProps extends MarkdownAdditions {
  markdown: string;
  /**
   * Whether to mount only the blocks near the view if the text is long. Don't set this if a click on the text opens the
   * editor.
   */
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
