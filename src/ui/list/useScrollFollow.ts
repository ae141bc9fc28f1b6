import { useLayoutEffect, useState, type RefObject } from 'react';
import { scrollFollower, type ScrollEdge } from './scrollFollower.ts';

export type ScrollFollow = ReturnType<typeof useScrollFollow>;

/**
 * Keeps a growing list at its newest edge until the user scrolls away. `empty` is true while the list has no rows.
 * The scrolling element takes `onScroll` and `onWheelCapture`; while `atBottom` is false, a button may lead back.
 */
export function useScrollFollow(
  element: RefObject<HTMLElement | null>,
  empty: boolean,
  edge: ScrollEdge = 'end',
) {
  const [following, setFollowing] = useState(true);
  const [{ contentChanged, ...controls }] = useState(() =>
    scrollFollower(() => element.current, edge, setFollowing),
  );
  useLayoutEffect(() => contentChanged(empty));
  return { following, atBottom: following, ...controls };
}
