import { useState } from 'react';

/** Returns the value that was current when `key` last changed. Without a key, returns the current value. */
export function useFrozen<Value>(key: string | undefined, value: Value): Value {
  const [frozen, hold] = useState<{ key: string; value: Value }>();
  if (frozen?.key === key) return frozen ? frozen.value : value;
  hold(key === undefined ? undefined : { key, value });
  return value;
}
