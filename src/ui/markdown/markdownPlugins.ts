import type { Options } from 'react-markdown';
import remarkCjkFriendly from 'remark-cjk-friendly';
import remarkGfm from 'remark-gfm';
import { cjkBoldPlugin } from './cjkBoldPlugin.ts';
import { sectionsPlugin } from './sectionsPlugin.ts';
import { type TreeNode, replaceChildren } from './tree.ts';

const lineBreak = /^<br\s*\/?>$/i;

/** Reads "<br>" as the new line that it stands for: the cell of a table has no other way to begin one. */
const lineBreakPlugin = () => (tree: TreeNode) =>
  replaceChildren(tree, (node) =>
    node.type === 'html' && lineBreak.test(node.value!) ? [{ type: 'break' }] : [node],
  );

type Plugins = NonNullable<Options['remarkPlugins']>;

/** The Markdown that the application reads everywhere. */
export const markdownPlugins: Plugins = [
  sectionsPlugin,
  remarkCjkFriendly,
  [remarkGfm, { singleTilde: false }],
  cjkBoldPlugin,
  lineBreakPlugin,
];

export const markdownPluginsWith = (...more: Plugins): Plugins => [...markdownPlugins, ...more];
