import { useState } from 'react';

/** A state that starts anew when the user changes. */
export function useStateOfUser<State>(userId: number | undefined, first: () => State) {
  const [stored, setStored] = useState(() => ({ userId, state: first() }));
  const current = stored.userId === userId ? stored : { userId, state: first() };
  if (current !== stored) setStored(current);
  return [current.state, (state: State) => setStored({ userId, state })] as const;
}
