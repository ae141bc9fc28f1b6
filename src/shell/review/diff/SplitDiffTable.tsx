/*
 * Renders the lines of a diff as a table with a number and a text column for each side.
 * `pairSplitRows` first turns the flat list into rows, and `DiffText` then draws each side,
 * including the sides that have no line.
 */
import { useMemo } from 'react';
import { cn } from '#ui/base/cn.ts';
import { useTranslation } from '#texts/texts.ts';
import type { DiffLine } from './diffLines.ts';
import { lineTones, numberCell, tableLook, textCell } from './diffLook.ts';
import { pairSplitRows } from './pairSplitRows.ts';

/** The old text on the left, the new one on the right. */
export function SplitDiffTable({ lines }: { lines: DiffLine[] }) {
  const { t } = useTranslation();
  // Pairs again only when the array itself changes. With the lines "-2 b", "+2 x" and "+3 y", the
  // first row holds "b" beside "x" and the second has only "y" on the right.
  const rows = useMemo(() => pairSplitRows(lines), [lines]);
  return (
    <table className={tableLook}>
      <colgroup>
        <col className="w-9" />
        <col />
        <col className="w-9" />
        <col />
      </colgroup>
      <thead className="sticky top-0 bg-panel font-sans text-muted">
        <tr>
          <th colSpan={2} className="px-3 py-1.5 text-start font-medium">
            {t('ui2.threadView.review.diff.before')}
          </th>
          <th colSpan={2} className="px-3 py-1.5 text-start font-medium">
            {t('ui2.threadView.review.diff.after')}
          </th>
        </tr>
      </thead>
      <tbody>
        {rows.map(({ before, after }, index) => (
          <tr key={index}>
            <td className={numberCell}>{before?.before}</td>
            <DiffText line={before} />
            <td className={numberCell}>{after?.after}</td>
            <DiffText line={after} />
          </tr>
        ))}
      </tbody>
    </table>
  );
}

function DiffText({ line }: { line?: DiffLine }) {
  // A side without a line gets its own tone, which tells it apart from a line whose text is blank.
  const kind = line?.kind ?? 'empty';
  return (
    <td data-kind={kind} className={cn(textCell, lineTones[kind])}>
      {line?.text}
    </td>
  );
}
