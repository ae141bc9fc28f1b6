import { useState } from 'react';

/** A value as it was when the key came, for as long as that stays; without a key, the value as it is now. */
export function useFrozen<Value>(key: string | undefined, value: Value): Value {
  const [held, hold] = useState<{ key: string; value: Value }>();
  if (held?.key === key) return held ? held.value : value;
  hold(key === undefined ? undefined : { key, value });
  return value;
}
