/*
 * Renders the arguments of a tool as a list of labels and values. With `asNote`, the rows for the
 * title and the content look like the note itself: their labels remain only for screen readers,
 * the title is bold and the content is rendered as Markdown. Other rows show their label beside
 * plain text.
 */
import { cn } from '#ui/base/cn.ts';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import type { ArgumentRow } from './argumentRows.ts';

interface ArgumentListProps {
  id: string;
  rows: ArgumentRow[];
  /** Otherwise a long value is cut. */
  inFull: boolean;
  /** Shows the title and the content as they will stand in the note. */
  asNote: boolean;
}

/**
 * Depends on the exact paths: a nested path that merely ends in `title` remains an ordinary field.
 */
const isNoteText = ({ path }: ArgumentRow): boolean => path === 'title' || path === 'content';

/** What the tool would set, a line for each field. */
export const ArgumentList = ({ id, rows, inFull, asNote }: ArgumentListProps) => (
  <dl id={id} className="flex flex-col gap-2">
    {rows.map((row) => {
      const inNote = asNote && isNoteText(row);
      return (
        <div key={row.path} className={cn('gap-x-4', !inNote && 'items-baseline sm:flex')}>
          <dt className={inNote ? 'sr-only' : 'w-28 shrink-0 text-xs text-muted'}>{row.label}</dt>
          <dd className="min-w-0 flex-1">
            <ArgumentValue row={row} inFull={inFull} inNote={inNote} />
          </dd>
        </div>
      );
    })}
  </dl>
);

interface ArgumentValueProps {
  row: ArgumentRow;
  inFull: boolean;
  inNote: boolean;
}

function ArgumentValue({
  row: { path, label, value, cleared },
  inFull,
  inNote,
}: ArgumentValueProps) {
  // Only the content is rendered as Markdown. A title falls through to the plain text below, so
  // characters such as `#` or `*` in it stay visible.
  if (inNote && path === 'content')
    return (
      <MarkdownView
        markdown={value}
        label={label}
        className={cn('vl-u2-md--small', !inFull && 'max-h-[4.8em] overflow-hidden')}
      />
    );
  return (
    <span
      className={cn(
        'whitespace-pre-wrap wrap-anywhere',
        !inFull && 'line-clamp-3',
        inNote && 'font-semibold',
        cleared && 'text-danger',
      )}
    >
      {value}
    </span>
  );
}
