import { keepDraftFiles, readDraftFiles } from '#transport/session/draftFiles.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { questionFiles } from './drafts.ts';
import type { ChatThread } from './threads/thread.ts';
import { noInput, type TurnInput } from './workspace.ts';

type Thread = Pick<ChatThread, 'key' | 'remoteId' | 'projectId'>;
type InputChange = Partial<TurnInput> | ((input: TurnInput) => Partial<TurnInput>);

/** What the user has added to the next question of each thread. The device keeps the files, for the page may start anew. */
export const useTurnInputs = createSessionStore(
  () => ({
    /** By the key of the thread. */
    inputs: {} as Record<string, TurnInput>,
  }),
  (set, get) => {
    /** Where the device keeps the files of each thread of this page. All that are new share a place. */
    const places = new Map<string, string>();
    /** The places where an earlier page can have left nothing more. */
    const read = new Set<string>();

    function keepAt(place: string): void {
      const keys = [...places.keys()].filter((key) => places.get(key) === place);
      const files = keys.flatMap((key) => get().inputs[key]?.attachments ?? []);
      // A device that keeps none is no reason to bother anybody.
      keepDraftFiles(place, files).catch(() => {});
    }
    function keepFiles(thread: Thread): void {
      const place = questionFiles(thread);
      const before = places.get(thread.key);
      places.set(thread.key, place);
      if (before !== undefined && before !== place) keepAt(before);
      keepAt(place);
    }
    function changeInput(thread: Thread, change: InputChange): void {
      const { inputs } = get();
      const before = inputs[thread.key] ?? noInput;
      const next = { ...before, ...(typeof change === 'function' ? change(before) : change) };
      set({ inputs: { ...inputs, [thread.key]: next } });
      if (next.attachments !== before.attachments) keepFiles(thread);
    }
    /** Gives the thread the files that an earlier page has left. */
    async function findFiles(thread: Thread): Promise<void> {
      const place = questionFiles(thread);
      if (read.has(place)) return;
      read.add(place);
      const found = await readDraftFiles(place).catch(() => []);
      if (found.length > 0)
        changeInput(thread, ({ attachments }) => ({ attachments: [...found, ...attachments] }));
    }
    return {
      changeInput,
      findFiles,
      /** Attaches the files of threads that nobody will find again to the next question of another one. */
      async handOver(threads: readonly Thread[], next: Thread): Promise<void> {
        for (const thread of threads) await findFiles(thread);
        const files = threads.flatMap(({ key }) => get().inputs[key]?.attachments ?? []);
        if (files.length === 0) return;
        changeInput(next, ({ attachments }) => ({ attachments: [...attachments, ...files] }));
        for (const thread of threads) changeInput(thread, { attachments: [] });
      },
      /** The service has got to know the thread, or knows it no longer. */
      moveFiles(thread: Thread): void {
        // What waits there is read before anything takes its place, and what is kept there from now on is not found again.
        void findFiles(thread);
        if (get().inputs[thread.key]?.attachments.length) keepFiles(thread);
      },
    };
  },
);

export const inputOf = (key: string): TurnInput => useTurnInputs.getState().inputs[key] ?? noInput;
