/*
 * Calls the react-markdown component as a plain function, so parsing happens during the call and
 * not when React renders the result. The plugins, components and address filter come from one
 * options object, which the windowed rendering also receives. Text over the length limit goes to
 * `LongText`, whose callback leads back here for each piece.
 */
import type { ReactNode } from 'react';
import Markdown, { type Components, type Options } from 'react-markdown';
import { useTranslation } from '#i18n/texts.ts';
import { focusWhileScrolling } from '#ui/environment/focusWhileScrolling.ts';
import { LongText } from '../longText/LongText.tsx';
import { checkboxSpacePlugin } from './checkboxSpacePlugin.ts';
import { MarkdownLink } from './MarkdownLink.tsx';
import { markdownPluginsWith } from './markdownPlugins.ts';
import { ownDirectionPlugin } from './ownDirectionPlugin.ts';
import { foreignPicturesPlugin, safeAddress } from './pictures.ts';
import { quoteAnchorPlugin } from './quoteAnchorPlugin.ts';
import { softBreaksPlugin } from './softBreaksPlugin.ts';
import { taskListSplitPlugin } from './taskListSplitPlugin.ts';
import { longestMarkdown } from './WindowedMarkdown.tsx';

const elementPlugins = [
  checkboxSpacePlugin,
  ownDirectionPlugin,
  quoteAnchorPlugin,
  foreignPicturesPlugin,
];

const components: Components = {
  pre: ({ children }) => <pre ref={focusWhileScrolling}>{children}</pre>,
  a: MarkdownLink,
  // A named component and not a plain callback, because it calls a hook.
  input: function TaskMark({ checked }) {
    const { t } = useTranslation();
    return <input type="checkbox" checked={checked} disabled aria-label={t('common.done')} />;
  },
  table: ({ children }) => (
    <div ref={focusWhileScrolling} className="tableWrapper vl-md-table">
      <table>{children}</table>
    </div>
  ),
};

/** Support for syntax that isn't part of Markdown: plugins that read it, and components that render it. */
export interface MarkdownAdditions {
  /**
   * These run after the shared plugins but before the soft breaks and the splitting of task lists.
   */
  furtherPlugins?: Options['remarkPlugins'];
  /**
   * An entry replaces the default of the same name: an own `a` takes the place of `MarkdownLink`.
   */
  ownComponents?: Components;
}

export const markdownOptions = ({ furtherPlugins, ownComponents }: MarkdownAdditions): Options => ({
  remarkPlugins: markdownPluginsWith(
    ...(furtherPlugins ?? []),
    softBreaksPlugin,
    taskListSplitPlugin,
  ),
  rehypePlugins: elementPlugins,
  components: { ...components, ...ownComponents },
  urlTransform: safeAddress,
});

/** Parses and renders a text. The result can be stored and shown again without parsing the text again. */
export function drawMarkdown(markdown: string, additions: MarkdownAdditions): ReactNode {
  // The limit is inclusive: 100,000 characters are parsed here, 100,001 go to `LongText`.
  if (markdown.length <= longestMarkdown)
    return Markdown({ ...markdownOptions(additions), children: markdown });
  const drawPiece = (piece: string) => (
    <div className="vl-u2-md__doc">{drawMarkdown(piece, additions)}</div>
  );
  return <LongText text={markdown} atOnce={longestMarkdown} draw={drawPiece} />;
}
