import { useRef } from 'react';
import { endAfter, endMovedWith, lengthBetween } from './offeredTimes.ts';

/**
 * Returns the handlers for the fields of a start and an end. When the start changes, the end moves as well, so that the
 * length stays the same.
 */
export function useStartAndEnd(
  [start, end]: [start: string, end: string],
  change: (start: string, end: string) => void,
) {
  /**
   * The start and end when the start field got the focus. The length is calculated from these values, because the start
   * may be incomplete while the user types.
   */
  const before = useRef({ start, end });
  return {
    startField: {
      onFocus(): void {
        before.current = { start, end };
      },
      onChange(movedTo: string): void {
        const { start: from, end: until } = before.current;
        const length = lengthBetween(from, until);
        change(movedTo, endAfter(movedTo, length) ?? endMovedWith(until, from, movedTo));
      },
    },
    changeEnd: (movedTo: string): void => change(start, movedTo),
  };
}
