import Markdown, { type Components, type Options } from 'react-markdown';
import { useTranslation } from '#i18n/texts.ts';
import { focusWhileScrolling } from '#ui/environment/focusWhileScrolling.ts';
import { longestMarkdown, WindowedMarkdown } from './WindowedMarkdown.tsx';
import { LongText } from '../longText/LongText.tsx';
import { checkboxSpacePlugin } from './checkboxSpacePlugin.ts';
import { MarkdownLink } from './MarkdownLink.tsx';
import { markdownPluginsWith } from './markdownPlugins.ts';
import { ownDirectionPlugin } from './ownDirectionPlugin.ts';
import { foreignPicturesPlugin, safeAddress } from './pictures.ts';
import { quoteAnchorPlugin } from './quoteAnchorPlugin.ts';
import { softBreaksPlugin } from './softBreaksPlugin.ts';
import { taskListSplitPlugin } from './taskListSplitPlugin.ts';

const textPlugins = markdownPluginsWith(softBreaksPlugin, taskListSplitPlugin);
const elementPlugins = [
  checkboxSpacePlugin,
  ownDirectionPlugin,
  quoteAnchorPlugin,
  foreignPicturesPlugin,
];

const components: Components = {
  pre: ({ children }) => <pre ref={focusWhileScrolling}>{children}</pre>,
  a: MarkdownLink,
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

export interface MarkdownDocumentProps {
  markdown: string;
  /** Of a long text, only what is near the view is in the page. A click could not be placed in all of it then. */
  windowed?: boolean;
  /** For a text that says more than Markdown does: what reads it, and what shows it. */
  furtherPlugins?: Options['remarkPlugins'];
  ownComponents?: Components;
}

export function MarkdownDocument(document: MarkdownDocumentProps) {
  const { markdown, windowed = false, furtherPlugins, ownComponents } = document;
  if (!windowed && markdown.length > longestMarkdown) {
    const drawPiece = (piece: string) => (
      <div className="vl-u2-md__doc">
        <MarkdownDocument {...document} markdown={piece} />
      </div>
    );
    return <LongText text={markdown} atOnce={longestMarkdown} draw={drawPiece} />;
  }
  const View = windowed ? WindowedMarkdown : Markdown;
  return (
    <View
      remarkPlugins={[...textPlugins, ...(furtherPlugins ?? [])]}
      rehypePlugins={elementPlugins}
      components={{ ...components, ...ownComponents }}
      urlTransform={safeAddress}
    >
      {markdown}
    </View>
  );
}
