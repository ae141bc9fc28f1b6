import { isLongList } from './listProps.ts';
import { PlainList } from './PlainList.tsx';
import { WindowedList, type WindowedListProps } from './WindowedList.tsx';

interface AutoWindowedListProps<Item> extends Omit<WindowedListProps<Item>, 'label'> {
  /** Whether to mount only the rows near the view. By default, this depends on the number of rows. */
  enabled?: boolean;
}

/** A list that mounts all its rows if there are few, and otherwise only those near the view. */
export function AutoWindowedList<Item>({ enabled, ...list }: AutoWindowedListProps<Item>) {
  return (enabled ?? isLongList(list.items)) ? <WindowedList {...list} /> : <PlainList {...list} />;
}
