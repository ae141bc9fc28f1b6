import type { Options } from 'react-markdown';
import remarkCjkFriendly from 'remark-cjk-friendly';
import remarkGfm from 'remark-gfm';
import { cjkBoldPlugin } from './cjkBoldPlugin.ts';
import { lineBreakPlugin } from './lineBreakPlugin.ts';

type Plugins = NonNullable<Options['remarkPlugins']>;

/** The Markdown that the application reads everywhere. */
export const markdownPlugins: Plugins = [
  remarkCjkFriendly,
  [remarkGfm, { singleTilde: false }],
  cjkBoldPlugin,
  lineBreakPlugin,
];

export const markdownPluginsWith = (...more: Plugins): Plugins => [...markdownPlugins, ...more];
