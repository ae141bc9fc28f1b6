import type { Components } from 'react-markdown';

/** A link in a text: the page stays open, and the other one does not learn where the reader comes from. */
export const MarkdownLink: NonNullable<Exclude<Components['a'], string>> = ({
  href,
  title,
  children,
}) => (
  <a href={href || undefined} title={title} target="_blank" rel="noreferrer">
    {children}
  </a>
);
