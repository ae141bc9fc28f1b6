/*
 * Renders Markdown with speaker chips in it. Mentions are found in the raw text and marked there
 * before parsing, then a plugin finds the marks in the parsed tree, and the span component puts
 * chips in their place. Text without mentions skips the marks and only has its speaker labels
 * replaced.
 */
import { useMemo } from 'react';
import Markdown, { type Components } from 'react-markdown';
import type { SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import { replaceSpeakerLabels } from '#ui/environment/speakerLabel.ts';
import { cjkBoldPlugin } from '#ui/markdown/cjkBoldPlugin.ts';
import { MarkdownLink } from '#ui/markdown/MarkdownLink.tsx';
import { markdownPlugins } from '#ui/markdown/markdownPlugins.ts';
import { markdownTableComponents } from '#ui/markdown/markdownTableComponents.tsx';
import { foreignPicturesPlugin, safeAddress } from '#ui/markdown/pictures.ts';
import { inlineComponents, statementPlugins } from './inlineMarkdown.ts';
import { markMentions, mentionMark, placeMentionsPlugin } from './mentionMarks.ts';
import { mentionRuns } from './mentionRuns.ts';
import { SpeakerMentionChip } from './SpeakerMentionChip.tsx';

/**
 * Lists kept outside the component, so they are the same objects in each render.
 */
const plugins = { block: [cjkBoldPlugin], statement: statementPlugins };

const blockComponents: Components = { ...markdownTableComponents, a: MarkdownLink };

function annotate(text: string, annotation?: SpeakerMentionIdentity) {
  const runs = mentionRuns(text, annotation);
  if (!runs || !annotation)
    return { source: replaceSpeakerLabels(text), plugins: [foreignPicturesPlugin] };
  const mark = mentionMark(text, annotation);
  // The plugin and the span component have to share this list, because a span refers to its
  // mention by the index in it. Runs without a speaker don't count.
  const mentions = runs.filter(({ speakerId }) => speakerId);
  const components: Components = {
    span({ node, ...attributes }) {
      // An ordinary span has no such property. It yields NaN, finds no mention and is rendered
      // unchanged. NaN also covers null, which Number would turn into 0, the first mention.
      const mention = mentions[Number(node?.properties.dataSpeakerMention ?? NaN)];
      if (!mention) return <span {...attributes} />;
      const { text: name, ...ids } = mention;
      return <SpeakerMentionChip name={name} runId={annotation.runId} {...ids} />;
    },
  };
  return {
    source: markMentions(runs, mark),
    plugins: [foreignPicturesPlugin, placeMentionsPlugin(mark, mentions)],
    components,
  };
}

interface AnnotatedMarkdownProps {
  text: string;
  annotation?: SpeakerMentionIdentity;
  /**
   * Set for text within a line. `block` removes the "#" or "-" of a heading or list item, and `statement` shows these
   * characters.
   */
  inline?: 'block' | 'statement';
  components?: Components;
}

/** Shows Markdown, and highlights the speakers mentioned in it. */
export function AnnotatedMarkdown({
  text,
  annotation,
  inline,
  components,
}: AnnotatedMarkdownProps) {
  // Without the memo, each render would create a new span function, which React takes for another
  // component, and the chips would be mounted again.
  const annotated = useMemo(() => annotate(text, annotation), [text, annotation]);
  // Later components replace earlier ones of the same name, so those of the caller win, even over
  // the span that shows the chips.
  return (
    <Markdown
      remarkPlugins={inline ? plugins[inline] : markdownPlugins}
      rehypePlugins={annotated.plugins}
      components={{
        ...(inline ? inlineComponents : blockComponents),
        ...annotated.components,
        ...components,
      }}
      urlTransform={safeAddress}
    >
      {annotated.source}
    </Markdown>
  );
}
