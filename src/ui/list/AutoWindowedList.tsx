import { useContext } from 'react';
import { AllRowsContext } from './AllRows.tsx';
import type { ListProps } from './listProps.ts';
import { PlainList } from './PlainList.tsx';
import { WindowedList } from './WindowedList.tsx';

const mostPlainRows = 200;

interface AutoWindowedListProps<Item> extends ListProps<Item> {
  pinnedIndex?: number;
  overscan?: number;
  /** Whether only the rows near the view are drawn. */
  enabled?: boolean;
}

/** A list that draws all its rows while they are few. */
export function AutoWindowedList<Item>({
  pinnedIndex,
  overscan,
  enabled,
  ...list
}: AutoWindowedListProps<Item>) {
  const allDrawn = useContext(AllRowsContext);
  const windowed = !allDrawn && (enabled ?? list.items.length > mostPlainRows);
  if (!windowed) return <PlainList {...list} />;
  return <WindowedList {...list} pinnedIndex={pinnedIndex} overscan={overscan} />;
}
