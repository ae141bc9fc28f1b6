/*
 * Draws a table section inside the shared section shell, with the number of rows as its count. The
 * widths come from one calculation: the column shares become the percentages of the col elements,
 * and the same shares give the least pixel width of a wide table. A table with up to two columns
 * is compact and gets no least width. Header and cells go through the annotated text components,
 * so that mentioned speakers are highlighted.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { SummarySection, TableColumnItem, TableRowItem } from '#models/summary/records.ts';
import { cn } from '#ui/base/cn.ts';
import { sectionTitleText } from '../card/sectionTitleText.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import { AnnotatedInlineText } from '../text/AnnotatedInlineText.tsx';
import { columnShares, leastTableWidth } from './tableColumns.ts';
import './table.css';

interface RowProps {
  row: TableRowItem;
  columns: readonly TableColumnItem[];
}

/**
 * Goes through the columns, not the cells, so the cells follow the order of the header and a
 * missing one becomes an empty cell. Annotations of cells are stored under "cells/" and the
 * column's id.
 */
const Row = ({ row: { cells, speaker_text }, columns }: RowProps) => (
  <tr className="vl-final-summary-table__row">
    {columns.map(({ id }, index) => (
      <td
        key={id}
        className={cn('vl-final-summary-table__cell', {
          'vl-final-summary-table__cell--key': index === 0,
        })}
      >
        <AnnotatedInlineText text={cells[id] ?? ''} annotation={speaker_text?.[`cells/${id}`]} />
      </td>
    ))}
  </tr>
);

function Table({ section }: { section: SummarySection<'table'> }) {
  const { columns, rows } = section;
  // In the order of the columns, because the col elements read the shares by index.
  const shares = columnShares(section);
  const isCompact = columns.length <= 2;
  return (
    <table
      className={`vl-final-summary-table vl-final-summary-table--${isCompact ? 'compact' : 'wide'}`}
      style={isCompact ? undefined : { minWidth: leastTableWidth(shares) }}
    >
      <colgroup>
        {columns.map(({ id }, index) => (
          <col
            key={id}
            className={index === 0 ? 'vl-final-summary-table__key-col' : undefined}
            style={{ width: `${shares[index]}%` }}
          />
        ))}
      </colgroup>
      <thead>
        <tr>
          {columns.map((column) => (
            <th key={column.id} scope="col" className="vl-final-summary-table__header">
              <AnnotatedField of={column} field="title" />
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map((row) => (
          <Row key={row.id} row={row} columns={columns} />
        ))}
      </tbody>
    </table>
  );
}

export function TableSection({ section }: { section: SummarySection<'table'> }) {
  const { t } = useTranslation();
  // Has to agree with isCompact in Table. A wide table can outgrow its wrapper, so the wrapper
  // then takes the keyboard focus.
  const isWide = section.columns.length > 2;
  return (
    <SummarySectionShell section={section} count={section.rows.length}>
      <section
        className="vl-final-summary-table-wrap"
        aria-label={sectionTitleText(section, t)}
        tabIndex={isWide ? 0 : undefined}
      >
        <Table section={section} />
      </section>
    </SummarySectionShell>
  );
}
