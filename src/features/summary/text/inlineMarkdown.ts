import type { ReactNode } from 'react';
import type { Components } from 'react-markdown';
import { MarkdownLink } from '#ui/markdown/MarkdownLink.tsx';
import { markdownPlugins } from '#ui/markdown/markdownPlugins.ts';
import { oneParagraphPlugin } from '#ui/markdown/oneParagraphPlugin.ts';

/** Plugins for a single statement, with or without speaker names. */
export const statementPlugins = [oneParagraphPlugin, ...markdownPlugins];
const Content = ({ children }: { children?: ReactNode }) => children;

/** Components for text within a line. Paragraphs, headings and lists render only their content. */
export const inlineComponents: Components = {
  p: Content,
  h1: Content,
  h2: Content,
  h3: Content,
  h4: Content,
  h5: Content,
  h6: Content,
  ul: Content,
  ol: Content,
  li: Content,
  a: MarkdownLink,
};
