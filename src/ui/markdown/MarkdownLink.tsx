import type { Components } from 'react-markdown';

/** A link that opens in a new tab and sends no referrer. */
export const MarkdownLink: NonNullable<Exclude<Components['a'], string>> = ({
  href,
  title,
  children,
}) => (
  <a href={href || undefined} title={title} target="_blank" rel="noreferrer">
    {children}
  </a>
);
