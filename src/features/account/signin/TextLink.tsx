import type { ComponentProps } from 'react';

/** Link within a sentence. Opens in a new tab, so that the form keeps its content. */
export function TextLink({ children, ...attributes }: ComponentProps<'a'>) {
  return (
    <a
      {...attributes}
      target="_blank"
      rel="noreferrer"
      className="text-ink underline underline-offset-3"
    >
      {children}
    </a>
  );
}
