import { useContext } from 'react';
import { AllRowsContext } from './copyWholeList.tsx';
import { isLongList } from './listProps.ts';
import { PlainList } from './PlainList.tsx';
import { WindowedList, type WindowedListProps } from './WindowedList.tsx';

interface AutoWindowedListProps<Item> extends Omit<WindowedListProps<Item>, 'label'> {
  /** Whether only the rows near the view are drawn. */
  enabled?: boolean;
}

/** A list that draws all its rows while they are few. */
export function AutoWindowedList<Item>({ enabled, ...list }: AutoWindowedListProps<Item>) {
  const allDrawn = useContext(AllRowsContext);
  const windowed = !allDrawn && (enabled ?? isLongList(list.items));
  return windowed ? <WindowedList {...list} /> : <PlainList {...list} />;
}
