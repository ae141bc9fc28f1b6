import type { Options } from 'react-markdown';
import remarkCjkFriendly from 'remark-cjk-friendly';
import remarkGfm from 'remark-gfm';
import { bracketedNamesPlugin } from './bracketedNamesPlugin.ts';
import { cjkBoldPlugin } from './cjkBoldPlugin.ts';
import { plainAsterisksPlugin } from './plainAsterisksPlugin.ts';
import { sectionsPlugin } from './sectionsPlugin.ts';
import { numberedLinesPlugin } from './softBreaksPlugin.ts';
import { holdsBlocks, type TreeNode, replaceChildren } from './tree.ts';
import { writtenNumbersPlugin } from './writtenNumbersPlugin.ts';

const lineBreak = /^<br\s*\/?>$/i;

/**
 * Reads "<br>" as the new line that it stands for: the cell of a table has no other way to begin one. Alone in a line it
 * is a paragraph that is left empty.
 */
const lineBreakPlugin = () => (tree: TreeNode) =>
  replaceChildren(tree, (node, parent) => {
    if (node.type !== 'html' || !lineBreak.test(node.value!)) return [node];
    const newLine = { type: 'break' };
    if (!holdsBlocks(parent)) return [newLine];
    return [{ ...node, type: 'paragraph', value: undefined, children: [newLine] }];
  });

type Plugins = NonNullable<Options['remarkPlugins']>;

/** The Markdown that the application reads everywhere. */
export const markdownPlugins: Plugins = [
  sectionsPlugin,
  remarkCjkFriendly,
  [remarkGfm, { singleTilde: false }],
  plainAsterisksPlugin,
  cjkBoldPlugin,
  lineBreakPlugin,
  bracketedNamesPlugin,
  writtenNumbersPlugin,
  numberedLinesPlugin,
];

export const markdownPluginsWith = (...more: Plugins): Plugins => [...markdownPlugins, ...more];
