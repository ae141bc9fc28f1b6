import { useRef } from 'react';
import { endAfter, endMovedWith, lengthBetween } from './offeredTimes.ts';

/** The times of something that stays as long as it was when it begins at another time. */
export function useStartAndEnd(
  [start, end]: [start: string, end: string],
  change: (start: string, end: string) => void,
) {
  /** In milliseconds. There is none to be seen while a time is typed. */
  const length = useRef<number>(undefined);
  return {
    changeStart(movedTo: string): void {
      length.current = lengthBetween(start, end) ?? length.current;
      change(movedTo, endAfter(movedTo, length.current) ?? endMovedWith(end, start, movedTo));
    },
    changeEnd(movedTo: string): void {
      length.current = undefined;
      change(start, movedTo);
    },
  };
}
