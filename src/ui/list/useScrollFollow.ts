import { useLayoutEffect, useState, type RefObject } from 'react';
import { scrollFollower, type ScrollEdge } from './scrollFollower.ts';

export type ScrollFollow = ReturnType<typeof useScrollFollow>;

/**
 * Keeps a growing list scrolled to its newest rows until the user scrolls away. Pass `onScroll` and `onWheelCapture` to
 * the scrolling element. While `atBottom` is false, show a button that calls `scrollToBottom`.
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
