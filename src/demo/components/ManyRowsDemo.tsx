import { useCallback, useState } from 'react';
import { handleListKeyNav } from '#ui/list/handleListKeyNav.ts';
import { WindowedList } from '#ui/list/WindowedList.tsx';

const rows = Array.from({ length: 10_000 }, (_, index) => index + 1);

/** Shows a list of 10,000 rows. The Tab key reaches only the current row. The arrow keys move to the other rows. */
export function ManyRowsDemo() {
  const [current, setCurrent] = useState(1);
  const drawRow = useCallback(
    (row: number) => (
      <button
        type="button"
        data-list-item=""
        tabIndex={row === current ? 0 : -1}
        onFocus={() => setCurrent(row)}
        className="block w-full border-b border-line px-4 py-2.5 text-left tabular-nums hover:bg-surface focus-visible:-outline-offset-2"
      >
        {row} / {rows.length}
      </button>
    ),
    [current],
  );
  return (
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- the keys come from its rows
    <div className="vl-card h-56 overflow-y-auto" onKeyDown={(event) => handleListKeyNav(event)}>
      <WindowedList items={rows} itemKey={rowKey} renderItem={drawRow} pinnedIndex={current - 1} />
    </div>
  );
}

const rowKey = (row: number) => row;
