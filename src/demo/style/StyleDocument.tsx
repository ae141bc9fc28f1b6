/*
 * Renders a Markdown text as an article with linkable headings and code blocks that can be copied.
 * Comments are stripped first, then the Markdown renderer uses the component overrides below.
 * Heading ids come from the same function that headingsOf uses, so links built from that list find
 * their targets here.
 */
import Markdown, { type Components } from 'react-markdown';
import '#ui/markdown/markdown.css';
import { useTranslation } from '#i18n/texts.ts';
import { focusWhileScrolling } from '#ui/environment/focusWhileScrolling.ts';
import { markdownPlugins } from '#ui/markdown/markdownPlugins.ts';
import { markdownTableComponents } from '#ui/markdown/markdownTableComponents.tsx';
import { useScrollToHash } from '../useScrollToHash.ts';
import { CopyButton } from './CopyButton.tsx';
import { headingId, textOf } from './headings.ts';

/**
 * Defined once outside the component: new functions on each render would remount the code blocks
 * and lose their copied state.
 */
const components: Components = {
  ...markdownTableComponents,
  h2: ({ node, children }) => (
    <h2 id={headingId(textOf(node!))} className="scroll-mt-20">
      {children}
    </h2>
  ),
  // This is a component of its own because it calls a hook. The copied text loses one final
  // newline, so pasting a command into a terminal doesn't run it at once.
  pre: function CodeBlock({ node, children }) {
    const { t } = useTranslation();
    return (
      <div className="relative">
        <pre ref={focusWhileScrolling} className="pr-24">
          {children}
        </pre>
        <CopyButton
          text={textOf(node!).replace(/\n$/, '')}
          label={t('common.copy')}
          className="absolute top-1.5 right-1.5 bg-surface"
        />
      </div>
    );
  },
};

/**
 * The match is lazy, so text between two comments survives. It also removes one newline after each
 * comment, and it applies inside code blocks too.
 */
const withoutComments = (markdown: string) => markdown.replace(/<!--[\s\S]*?-->\n?/g, '');

export function StyleDocument({ text }: { text: string }) {
  useScrollToHash();
  return (
    <article className="vl-u2-md__doc">
      <Markdown remarkPlugins={markdownPlugins} components={components}>
        {withoutComments(text)}
      </Markdown>
    </article>
  );
}
