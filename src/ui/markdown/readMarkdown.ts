import type { Root } from 'mdast';
import remarkParse from 'remark-parse';
import { unified } from 'unified';
import { markdownPlugins } from './markdownPlugins.ts';

const reader = unified().use(remarkParse).use(markdownPlugins).freeze();

/** Reads a text as its readers see it. */
export const readMarkdown = (text: string): Root =>
  reader.runSync(reader.parse(text), text) as Root;
