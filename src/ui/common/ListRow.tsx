import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { handleListKeyNav } from '#ui/list/handleListKeyNav.ts';
import { RowHit } from '#ui/list/RowHit.tsx';

/** A list in which the arrow keys move the focus from row to row. */
export function List({ label, children }: { label: string; children: ReactNode }) {
  return (
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- the keys come from its rows
    <ul className="vl-u2-list" aria-label={label} onKeyDown={(event) => handleListKeyNav(event)}>
      {children}
    </ul>
  );
}

interface ListRowProps {
  leading?: ReactNode;
  title: ReactNode;
  description?: ReactNode;
  meta?: ReactNode;
  selected?: boolean;
  /** Makes the row a link to this path. */
  to?: string;
  /** Called on a plain click, instead of following the link. Without `to`, the row is a button. */
  onOpen?: () => void;
  ariaLabel?: string;
  /** More buttons at the end of the row. */
  children?: ReactNode;
  /** Set for rows in a `WindowedList`, which renders the `li` elements itself and leaves no gap between them. */
  inWindow?: boolean;
}

export function ListRow({
  leading,
  title,
  description,
  meta,
  selected = false,
  to,
  onOpen,
  ariaLabel,
  children,
  inWindow = false,
}: ListRowProps) {
  const Row = inWindow ? 'div' : 'li';
  const content = (
    <>
      {leading && (
        <span className="vl-u2-row__leading" aria-hidden>
          {leading}
        </span>
      )}
      <span className="vl-u2-row__text">
        <span className="vl-u2-row__title">{title}</span>
        {description && <span className="vl-u2-row__description">{description}</span>}
      </span>
      {meta && <span className="vl-u2-row__meta">{meta}</span>}
    </>
  );
  return (
    <Row
      className={cn(
        'vl-u2-row',
        inWindow && 'pb-0.5',
        children && 'group flex items-center rounded-md pr-2 hover:bg-surface',
      )}
      data-selected={selected || undefined}
    >
      {to || onOpen ? (
        <RowHit
          className="vl-u2-row__hit"
          aria-label={ariaLabel}
          aria-current={selected || undefined}
          to={to}
          onOpen={onOpen}
        >
          {content}
        </RowHit>
      ) : (
        <div className="vl-u2-row__hit">{content}</div>
      )}
      {children}
    </Row>
  );
}
