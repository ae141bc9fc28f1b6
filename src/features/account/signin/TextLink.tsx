import type { ComponentProps } from 'react';

/** A link within a sentence that leaves the typed form where it is. */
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
