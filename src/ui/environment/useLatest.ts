import { type RefObject, useLayoutEffect, useRef } from 'react';

/** The value as it was last drawn, for what runs later than the drawing that began it. */
export function useLatest<Value>(value: Value): RefObject<Value> {
  const latest = useRef(value);
  useLayoutEffect(() => void (latest.current = value));
  return latest;
}
