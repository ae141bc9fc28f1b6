import { expect, test } from 'vitest';
import { resetSession } from './generation.ts';
import { createSessionStore } from './sessionStore.ts';

test('a session reset empties the store and voids what was still on its way', async () => {
  const useNotes = createSessionStore(
    () => ({ notes: [] as string[] }),
    (set, get, guard) => ({
      async add(arriving: Promise<string>) {
        const stillOurs = guard();
        const note = await arriving;
        if (stillOurs()) set({ notes: [...get().notes, note] });
      },
    }),
  );
  await useNotes.getState().add(Promise.resolve('kept until the reset'));
  expect(useNotes.getState().notes).toHaveLength(1);

  const late = useNotes.getState().add(Promise.resolve('from the old session'));
  resetSession();
  await late;
  expect(useNotes.getState().notes).toEqual([]);
});
