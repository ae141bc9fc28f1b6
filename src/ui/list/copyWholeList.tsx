import { createContext, type RefObject, useEffect, useState } from 'react';
import { createPortal, flushSync } from 'react-dom';
import type { ListProps } from './listProps.ts';
import { PlainList } from './PlainList.tsx';

/** True around rows that are all drawn: the lists inside them draw all of theirs, too. */
export const AllRowsContext = createContext(false);

const lists = new WeakMap<Element, (sheet?: HTMLElement) => void>();

/** A copy of a list with all its rows, also those that are not in the page. */
export function copyWholeList(list: Element): Node {
  const sheet = document.createElement('div');
  const draw = lists.get(list)!;
  flushSync(() => draw(sheet));
  const copy = sheet.firstChild!.cloneNode(true);
  flushSync(() => draw());
  return copy;
}

interface AllRowsProps<Item> extends ListProps<Item> {
  /** The list in the page, which holds only some of its rows. */
  list: RefObject<HTMLElement | null>;
}

/** Draws all rows of a list beside the page, while they are copied. */
export function AllRows<Item>({ list, ...rows }: AllRowsProps<Item>) {
  const [sheet, setSheet] = useState<HTMLElement>();
  useEffect(() => {
    lists.set(list.current!, setSheet);
  }, [list]);
  if (!sheet) return null;
  return createPortal(
    <AllRowsContext value>
      <PlainList {...rows} />
    </AllRowsContext>,
    sheet,
  );
}
