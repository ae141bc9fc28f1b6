import { useRef } from 'react';
import { endAfter, endMovedWith, lengthBetween } from './offeredTimes.ts';

/** The times of something that stays as long as it was when it begins at another time. */
export function useStartAndEnd(
  [start, end]: [start: string, end: string],
  change: (start: string, end: string) => void,
) {
  /** As they were when somebody came to the start: on its way, a time that is typed reads like another one. */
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
