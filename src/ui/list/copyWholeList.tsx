import { createContext, type RefObject, useEffect, useState } from 'react';
import { createPortal, flushSync } from 'react-dom';
import type { ListProps } from './listProps.ts';
import { PlainList } from './PlainList.tsx';

/** True inside a list that is being copied. Lists inside its rows then mount all their rows, too. */
export const AllRowsContext = createContext(false);

const lists = new WeakMap<Element, (sheet?: HTMLElement) => void>();

/** Returns a copy of a list with all its rows, including those that aren't mounted. */
export function copyWholeList(list: Element): Node {
  const sheet = document.createElement('div');
  const draw = lists.get(list)!;
  flushSync(() => draw(sheet));
  const copy = sheet.firstChild!.cloneNode(true);
  flushSync(() => draw());
  return copy;
}

interface AllRowsProps<Item> extends ListProps<Item> {
  /** The list in the page, in which only some of the rows are mounted. */
  list: RefObject<HTMLElement | null>;
}

/** Renders all rows of a list outside the page while the list is being copied. */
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
