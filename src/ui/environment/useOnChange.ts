import { useEffect, useEffectEvent, useRef } from 'react';

/** Calls `act` whenever the value changes, but not for the first value. */
export function useOnChange<Value>(value: Value, act: (before: Value) => void): void {
  const last = useRef(value);
  const latestAct = useEffectEvent(act);
  useEffect(() => {
    const before = last.current;
    last.current = value;
    if (before !== value) latestAct(before);
  }, [value]);
}
