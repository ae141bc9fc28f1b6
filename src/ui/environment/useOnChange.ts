import { useEffect, useEffectEvent, useRef } from 'react';

/** Does something whenever a value has become another one, but not for the first one. */
export function useOnChange<Value>(value: Value, act: (before: Value) => void): void {
  const last = useRef(value);
  const latestAct = useEffectEvent(act);
  useEffect(() => {
    const before = last.current;
    last.current = value;
    if (before !== value) latestAct(before);
  }, [value]);
}
