/*
 * Provides the operations that change the assistant's memory. Each of them builds a list of
 * `Change` functions and hands it to `run`, which waits for its turn in the shared queue. `run`
 * then applies the changes one by one to the memory in the store and writes each reply back there.
 */
import { createSerialQueue } from '#base/createSerialQueue.ts';
import { useTranslation } from '#i18n/texts.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import { useSavingInTurn } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { assistantApi } from '../api.ts';
import { useAssistantStore } from '../assistantStore.ts';
import type { Memory } from '../records.ts';

/**
 * `entries` closes the add form, and `text` is passed to the text fields as `data-limit`.
 */
export const memoryLimits = { entries: 100, text: 1000 };

/** Sends a change to the given version of the memory, and returns the new version. */
type Change = (memory: Memory) => Promise<Memory>;

/** Shared by all visits to the page, because each change has to contain the version that the previous one returned. */
const queue = createSerialQueue();

/** Changes the assistant's memory, one change after the other. After a conflict, the newest memory is loaded. */
export function useAssistantMemory() {
  const { t } = useTranslation();
  const show = useToast();
  const save = useSavingInTurn(queue);
  const { setMemory, loadMemory } = useAssistantStore.getState();

  // Resolves to true only if all changes went through. A missing memory, a conflict or another
  // failure leaves the result false.
  async function run(changes: Change[], failureText: string): Promise<boolean> {
    let changed = false;
    await save(async () => {
      try {
        for (const change of changes) {
          // Read again for each change, because the previous reply has replaced the version. When
          // two entries are deleted, the second request carries the version returned by the first.
          const { memory } = useAssistantStore.getState();
          if (!memory) return;
          setMemory(await change(memory));
        }
        changed = true;
      } catch (failure) {
        // Only conflicts are handled here. Other failures go on to `save`, together with
        // `failureText`.
        if (!isStaleEditError(failure)) throw failure;
        show(t('assistant.settings.memory.conflict'), 'info');
        // The remaining changes are dropped, but those already applied stay.
        await loadMemory(true);
      }
    }, failureText);
    return changed;
  }

  const saveFailed = t('assistant.settings.memory.saveFailed');
  const deleteFailed = t('assistant.settings.memory.deleteFailed');
  const deletionOf =
    (entryId: string): Change =>
    ({ version }) =>
      assistantApi.deleteAssistantMemoryEntry(version, entryId);

  return {
    toggle: () =>
      run(
        [({ version, enabled }) => assistantApi.setAssistantMemoryEnabled(version, !enabled)],
        saveFailed,
      ),
    async add(text: string): Promise<boolean> {
      const addition: Change = ({ version }) =>
        assistantApi.saveAssistantMemoryEntry(version, text);
      const added = await run([addition], saveFailed);
      if (added) show(t('assistant.settings.memory.saved'), 'success');
      return added;
    },
    // Passing the id makes this a change to an existing entry. `add` calls the same method without
    // one.
    edit(entryId: string, text: string): Promise<boolean> {
      const edit: Change = ({ version }) =>
        assistantApi.saveAssistantMemoryEntry(version, text.trim(), entryId);
      return run([edit], saveFailed);
    },
    remove: (entryId: string) => run([deletionOf(entryId)], deleteFailed),
    async removeAll(entryIds: string[]): Promise<void> {
      if (await run(entryIds.map(deletionOf), deleteFailed))
        show(t('assistant.settings.memory.cleared'), 'success');
    },
  };
}

export type MemoryChanges = ReturnType<typeof useAssistantMemory>;
