import {
  Children,
  type ReactNode,
  startTransition,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { afterUserBlocking } from '#base/userBlocking.ts';

/** About as many items as fit into a window. */
const drawnAtOnce = 4;

/** Shows its children as a list with lines between them. Items below the visible area are rendered a little later. */
export function DividedList({ children }: { children: ReactNode }) {
  const list = useRef<HTMLUListElement>(null);
  const [whole, setWhole] = useState(Children.count(children) <= drawnAtOnce);
  useLayoutEffect(() => {
    if (whole) return undefined;
    const { bottom, width } = list.current!.getBoundingClientRect();
    if (width > 0 && bottom < window.innerHeight) {
      setWhole(true);
      return undefined;
    }
    return afterUserBlocking(() => startTransition(() => setWhole(true)));
  }, [whole]);
  return (
    <ul ref={list} className="divide-y divide-line">
      {Children.map(
        children,
        (item, index) =>
          (whole || index < drawnAtOnce) && <li className="py-3 first:pt-0 last:pb-0">{item}</li>,
      )}
    </ul>
  );
}
