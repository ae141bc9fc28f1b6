import type { Root } from 'mdast';
import remarkParse from 'remark-parse';
import { unified } from 'unified';
import { markdownPlugins } from './markdownPlugins.ts';

const reader = unified().use(remarkParse).use(markdownPlugins).freeze();

/** Parses a text with the syntax that is read in the whole application. */
export const readMarkdown = (text: string): Root =>
  reader.runSync(reader.parse(text), text) as Root;
