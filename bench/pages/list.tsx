/*
 * Renders as many rows as the address asks for. Their texts have one to five sentences, so that
 * the rows differ in height.
 */
import { createRoot } from 'react-dom/client';
import { PlainList } from '#ui/list/PlainList.tsx';
import { WindowedList } from '#ui/list/WindowedList.tsx';

const sentence = 'Everybody agreed to look at the numbers again before the next meeting. ';
const length = Number(new URLSearchParams(location.search).get('list'));
const items = Array.from({ length }, (_, index) => index);
/**
 * With `?list=100` the plain list is still used, so comparing it with `?list=10000` also compares
 * the two components.
 */
const List = length > 100 ? WindowedList : PlainList;

createRoot(document.getElementById('root')!).render(
  <List
    items={items}
    itemKey={(item) => item}
    renderItem={(item) => (
      <section style={{ padding: 8 }}>
        <strong>Speaker {item % 4}</strong> <time>{item}</time>
        <p>{sentence.repeat(1 + (item % 5))}</p>
      </section>
    )}
  />,
);
