import { useState } from 'react';

/** Returns the value that was current when `key` last changed. Without a key, returns the current value. */
export function useFrozen<Value>(key: string | undefined, value: Value): Value {
  const [held, hold] = useState<{ key: string; value: Value }>();
  if (held?.key === key) return held ? held.value : value;
  hold(key === undefined ? undefined : { key, value });
  return value;
}
