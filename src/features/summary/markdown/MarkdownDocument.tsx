/*
 * Renders Markdown as React elements with the app's own links, task marks, code blocks and tables.
 * The text first passes through the remark plugins, then through the rehype plugins as an element
 * tree, and finally reaches the component overrides.
 */
import Markdown, { type Components } from 'react-markdown';
import { useTranslation } from '#texts/texts.ts';
import { focusWhileScrolling } from '#ui/environment/focusWhileScrolling.ts';
import { checkboxSpacePlugin } from './checkboxSpacePlugin.ts';
import { MarkdownLink } from './MarkdownLink.tsx';
import { markdownPluginsWith } from './markdownPlugins.ts';
import { foreignPicturesPlugin, safeAddress } from './pictures.ts';
import { quoteAnchorPlugin } from './quoteAnchorPlugin.ts';
import { softBreaksPlugin } from './softBreaksPlugin.ts';
import { taskListSplitPlugin } from './taskListSplitPlugin.ts';

/**
 * Both plugin lists and the overrides are created once, outside the component, so a new render
 * doesn't build them or new component types again.
 */
const textPlugins = markdownPluginsWith(softBreaksPlugin, taskListSplitPlugin);
const elementPlugins = [checkboxSpacePlugin, quoteAnchorPlugin, foreignPicturesPlugin];

const components: Components = {
  pre: ({ children }) => <pre ref={focusWhileScrolling}>{children}</pre>,
  a: MarkdownLink,
  // The box only displays the state. It is disabled because nothing here writes a click back to
  // the Markdown.
  input: function TaskMark({ checked }) {
    const { t } = useTranslation();
    return <input type="checkbox" checked={checked} disabled aria-label={t('common.done')} />;
  },
  // The ref belongs on the wrapper around the table, not on the table.
  table: ({ children }) => (
    <div ref={focusWhileScrolling} className="tableWrapper vl-md-table">
      <table>{children}</table>
    </div>
  ),
};

export function MarkdownDocument({ markdown }: { markdown: string }) {
  return (
    <Markdown
      remarkPlugins={textPlugins}
      rehypePlugins={elementPlugins}
      components={components}
      urlTransform={safeAddress}
    >
      {markdown}
    </Markdown>
  );
}
