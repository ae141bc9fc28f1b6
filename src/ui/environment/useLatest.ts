import { type RefObject, useLayoutEffect, useRef } from 'react';

/** Returns a reference to the value of the latest render, for callbacks that were created in an earlier one. */
export function useLatest<Value>(value: Value): RefObject<Value> {
  const latest = useRef(value);
  useLayoutEffect(() => void (latest.current = value));
  return latest;
}
