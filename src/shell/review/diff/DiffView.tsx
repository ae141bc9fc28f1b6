/*
 * Compares two texts and shows the result as a table, either in one column or side by side, with
 * the counts of added and removed lines above it. `DiffView` computes the lines once per pair of
 * texts and hands the same array to the counts, to the table of the chosen mode and to
 * `DiffDecision`. The mode is local state that selects an entry of `modes`, and switching it
 * leaves the lines and a decision already made untouched. Without changes, an empty state takes
 * the place of the table and no decision is offered.
 */
import { useMemo, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { Columns2Icon, EqualIcon, Rows3Icon } from '#ui/icons/icons.ts';
import { DiffDecision } from './DiffDecision.tsx';
import { countDiffStats, type DiffLine, diffLines } from './diffLines.ts';
import { pairSplitRows } from './pairSplitRows.ts';

const tableLook = 'w-full table-fixed border-collapse font-mono text-xs';
/**
 * Numbers can't be selected, so copying from the table yields the text without them.
 */
const numberCell = 'px-1.5 text-end align-top text-faint tabular-nums select-none';
/**
 * Keeps the spaces and indentation of a line, but wraps long lines, since the fixed table layout
 * doesn't grow with its content.
 */
const textCell = 'px-2 align-top whitespace-pre-wrap wrap-anywhere';

/**
 * The keys are the kinds of `DiffLine` plus `empty`, which stands for a side of a split row that
 * has no line.
 */
const lineTones = {
  added: 'bg-success/12',
  removed: 'bg-danger/12',
  context: '',
  empty: 'bg-surface/60',
};

/**
 * Has no `empty` entry, because the unified table shows only real lines. The sign is hidden from
 * screen readers and can't be selected.
 */
const markers = { added: '+', removed: '−', context: ' ' };

/** Shows both texts in one column, with removed and added lines. */
const UnifiedDiffTable = ({ lines }: { lines: DiffLine[] }) => (
  <table className={tableLook}>
    <colgroup>
      <col className="w-9" />
      <col className="w-9" />
      <col className="w-5" />
      <col />
    </colgroup>
    <tbody>
      {lines.map(({ kind, before, after, text }, index) => (
        <tr key={index} data-kind={kind} className={lineTones[kind]}>
          <td className={numberCell}>{before}</td>
          <td className={numberCell}>{after}</td>
          <td className="text-center align-top select-none" aria-hidden="true">
            {markers[kind]}
          </td>
          <td className={textCell}>{text}</td>
        </tr>
      ))}
    </tbody>
  </table>
);

/** Shows the old text on the left and the new text on the right. */
function SplitDiffTable({ lines }: { lines: DiffLine[] }) {
  const { t } = useTranslation();
  // Rows depend only on `lines`, so they are paired again only for a new array. Two removed lines
  // followed by three added ones give three rows, the last with an empty left side. An unchanged
  // line fills both sides of its row, which is why the left number is read from `before` and the
  // right one from `after`.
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

/**
 * Renders one side of a split row. A missing line still gets its cell, so that the columns after
 * it don't shift.
 */
function DiffText({ line }: { line?: DiffLine }) {
  const kind = line?.kind ?? 'empty';
  return (
    <td data-kind={kind} className={cn(textCell, lineTones[kind])}>
      {line?.text}
    </td>
  );
}

/**
 * Adding an entry here also adds a button to the switch and a value to `DiffMode`. The key is part
 * of the translation key of the button's label, so it needs a text too. Each `Table` has to work
 * with `lines` as its only prop.
 */
const modes = {
  unified: { Table: UnifiedDiffTable, Icon: Rows3Icon },
  split: { Table: SplitDiffTable, Icon: Columns2Icon },
};
type DiffMode = keyof typeof modes;

interface DiffViewProps {
  before: string;
  after: string;
  /**
   * Shown above the changes, shortened if there is no room, with the full path in the tooltip.
   */
  path?: string;
  /**
   * If both this and `onDiscard` are missing, the view is read-only.
   */
  onAccept?: () => Promise<void>;
  onDiscard?: () => Promise<void>;
}

/** Shows the changes in a text, and lets the user accept or discard them. */
export function DiffView({ before, after, path, onAccept, onDiscard }: DiffViewProps) {
  const { t } = useTranslation();
  const [mode, setMode] = useState<DiffMode>('unified');
  // The memo matters beyond speed: `DiffDecision` recognises its decision by the identity of this
  // array. Computing it on each render would bring the buttons back right after a decision.
  const lines = useMemo(() => diffLines(before, after), [before, after]);
  const stats = countDiffStats(lines);
  // Judged by lines, not by comparing the strings: "a\r\nb" and "a\nb\n" both split into "a" and
  // "b", so they count as unchanged. Replacing one line gives 1 added and 1 removed.
  const changed = stats.added + stats.removed > 0;
  const { Table } = modes[mode];
  return (
    <div className="flex h-full flex-col">
      <div className="flex items-center gap-3 border-b border-line py-2 pr-3 pl-5 text-xs">
        {path && (
          <span className="min-w-0 truncate font-mono" data-tooltip={path}>
            {path}
          </span>
        )}
        <span className="flex gap-2 font-mono">
          <span className="sr-only">{t('ui2.threadView.review.diff.stats', stats)}</span>
          <span className="text-success" aria-hidden="true">
            +{stats.added}
          </span>
          <span className="text-danger" aria-hidden="true">
            −{stats.removed}
          </span>
        </span>
        <fieldset
          aria-label={t('ui2.threadView.review.diff.mode')}
          className="ml-auto flex gap-0.5"
        >
          {(Object.keys(modes) as DiffMode[]).map((id) => {
            const { Icon } = modes[id];
            return (
              <Button
                key={id}
                variant="ghost"
                size="icon-sm"
                tooltip
                aria-label={t(`ui2.threadView.review.diff.${id}`)}
                aria-pressed={mode === id}
                className="aria-pressed:bg-surface aria-pressed:text-ink"
                onClick={() => setMode(id)}
              >
                <Icon size={15} />
              </Button>
            );
          })}
        </fieldset>
      </div>
      <div className="min-h-0 flex-1 overflow-auto">
        {changed ? (
          <Table lines={lines} />
        ) : (
          <EmptyState compact icon={EqualIcon} title={t('ui2.threadView.review.diff.noChanges')} />
        )}
      </div>
      {changed && (onAccept || onDiscard) && (
        <DiffDecision lines={lines} onAccept={onAccept} onDiscard={onDiscard} />
      )}
    </div>
  );
}
