import '#base/unbuilt.ts';
import type { FunctionComponent, ReactNode } from 'react';
import Markdown, { type Components } from 'react-markdown';
import type { SpeakerMentionIdentity } from '#features/speakers/speakerMentions.ts';
import { markdownPlugins } from '../markdown/markdownPlugins.ts';
import { safeAddress } from '../markdown/pictures.ts';

interface AnnotatedMarkdownProps {
  text: string;
  annotation?: SpeakerMentionIdentity;
  /** Only the content of its paragraphs, headings and lists. */
  inline?: boolean;
  components?: Components;
}

const bare = Object.fromEntries(
  ['p', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'ul', 'ol', 'li'].map((tag) => [
    tag,
    ({ children }: { children?: ReactNode }) => children,
  ]),
);

/** Markdown in which the people who are mentioned stand out. */
export const AnnotatedMarkdown: FunctionComponent<AnnotatedMarkdownProps> = ({
  text,
  inline = false,
  components,
}) => (
  <Markdown
    remarkPlugins={markdownPlugins}
    components={{ ...(inline && bare), ...components }}
    urlTransform={safeAddress}
  >
    {text}
  </Markdown>
);
