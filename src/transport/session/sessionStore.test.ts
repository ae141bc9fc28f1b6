/*
 * Checks that a reset restores the first state and cuts off actions begun before it, while the
 * functions taken earlier keep working.
 */
import { expect, test } from 'vitest';
import { resetSession } from './generation.ts';
import { createSessionStore } from './sessionStore.ts';

const useNotes = createSessionStore(
  (): { notes: string[]; draft?: string } => ({ notes: [] }),
  (set, get) => ({
    write: (draft: string) => set({ draft }),
    async add(arriving: Promise<string>) {
      const note = await arriving;
      set({ notes: [...get().notes, note] });
      return get().notes;
    },
  }),
);

test("clears the user's data at the end of the session, and ignores results that arrive later", async () => {
  const { add, write } = useNotes.getState();
  write('half a sentence');
  await add(Promise.resolve('kept until the reset'));
  expect(useNotes.getState()).toMatchObject({
    draft: 'half a sentence',
    notes: ['kept until the reset'],
  });

  // This call keeps the old session's `set` and `get`. After the reset, `set` changes nothing and
  // `get` returns a fresh first state, hence the `[]` below.
  const late = add(Promise.resolve('from the old session'));
  resetSession();
  // A merge would leave `draft` behind, as the first state has no such key.
  expect(useNotes.getState()).toStrictEqual({ notes: [], add, write });
  await add(Promise.resolve('of the next user'));
  expect(await late).toEqual([]);
  expect(useNotes.getState().notes).toEqual(['of the next user']);
});
