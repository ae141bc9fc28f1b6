import type { Options } from 'react-markdown';
import remarkCjkFriendly from 'remark-cjk-friendly';
import remarkGfm from 'remark-gfm';
import { bareLinksPlugin } from './bareLinksPlugin.ts';
import { bracketedNamesPlugin } from './bracketedNamesPlugin.ts';
import { cjkBoldPlugin } from './cjkBoldPlugin.ts';
import { plainAsterisksPlugin } from './plainAsterisksPlugin.ts';
import { numberedLinesPlugin } from './softBreaksPlugin.ts';
import { holdsBlocks, type TreeNode, replaceChildren } from './tree.ts';
import { writtenNumbersPlugin } from './writtenNumbersPlugin.ts';

const lineBreak = /^<br\s*\/?>$/i;

/**
 * Reads "<br>" as a line break, because Markdown has no other way to break a line in a table cell. A "<br>" in a line
 * of its own is read as an empty paragraph.
 */
const lineBreakPlugin = () => (tree: TreeNode) =>
  replaceChildren(tree, (node, parent) => {
    if (node.type !== 'html' || !lineBreak.test(node.value!)) return [node];
    const newLine = { type: 'break' };
    if (!holdsBlocks(parent)) return [newLine];
    return [{ ...node, type: 'paragraph', value: undefined, children: [newLine] }];
  });

type Plugins = NonNullable<Options['remarkPlugins']>;

/** The plugins with which every Markdown text is parsed. */
export const markdownPlugins: Plugins = [
  remarkCjkFriendly,
  [remarkGfm, { singleTilde: false }],
  bareLinksPlugin,
  plainAsterisksPlugin,
  cjkBoldPlugin,
  lineBreakPlugin,
  bracketedNamesPlugin,
  writtenNumbersPlugin,
  numberedLinesPlugin,
];

export const markdownPluginsWith = (...more: Plugins): Plugins => [...markdownPlugins, ...more];
