import type { Options } from 'react-markdown';
import remarkGfm from 'remark-gfm';
import { cjkBoldPlugin } from './cjkBoldPlugin.ts';

type Plugins = NonNullable<Options['remarkPlugins']>;

/** The Markdown that the application reads everywhere. */
export const markdownPlugins: Plugins = [[remarkGfm, { singleTilde: false }], cjkBoldPlugin];

export const markdownPluginsWith = (...more: Plugins): Plugins => [...markdownPlugins, ...more];
