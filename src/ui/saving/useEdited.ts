import { useState } from 'react';

/**
 * Manages an `EditorSheet` with `hidesWhileSaving`. The user can open the next form while the last one is being saved,
 * so each opening has a sheet of its own:
 *
 *     const { opening, edited, edit, close } = useEdited<{ todo?: Todo }>();
 *     <TodoSheet key={opening} todo={edited?.todo} open={edited !== undefined} onClose={close} />
 *
 * `TodoSheet` must call `useSaving` itself, so that the next form can be saved at once, too.
 */
export function useEdited<Edited extends object>() {
  const [{ count, edited }, setState] = useState<{ count: number; edited?: Edited }>({ count: 0 });
  return {
    /** The `key` of the sheet. It contains a word, because `useConfirm` uses numbers as keys in the same component. */
    opening: `opening ${count}`,
    /** Undefined while the sheet is closed. */
    edited,
    /** Opens a new sheet. */
    edit: (next: Edited) => setState((current) => ({ count: current.count + 1, edited: next })),
    /** Closes this sheet. Does nothing if the user has opened the next one since. */
    close: () => setState((current) => (current.count === count ? { count } : current)),
  };
}
