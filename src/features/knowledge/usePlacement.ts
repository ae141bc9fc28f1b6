import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { Moment, MomentKnowledge } from '#models/moments/moment.ts';
import type { RunAlone } from '#ui/base/useOneAtATime.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { knowledgeFoldersApi } from './api.ts';

/** Manages the choice of a knowledge folder for a moment. */
export function usePlacement(moment: Moment, run: RunAlone) {
  const { t, language } = useTranslation();
  const folders = useLoaded('folders', () => knowledgeFoldersApi.listKnowledgeFolders());
  // Load the moment's folder again, because another device may have moved the moment.
  const latest = useLoaded(moment.id, async () => (await momentsApi.getMoment(moment.id)).moment);
  const { knowledge } = latest.value ?? moment;
  /** Undefined until the user has chosen a folder. 0 stands for no folder. */
  const [chosenId, choose] = useState<number>();
  const folderId = chosenId ?? knowledge?.folder_id ?? 0;
  const [error, setError] = useState('');

  const folder = folders.value?.find(({ id }) => id === folderId);
  const areKnown = folders.value !== undefined && !folders.loading && folders.error === undefined;

  /** Runs `work`, and returns whether it has succeeded. After a failure, shows the message `failure`. */
  async function attempt(work: () => Promise<unknown>, failure: string): Promise<boolean> {
    const isDone = await run(async () => {
      setError('');
      try {
        await work();
        return true;
      } catch {
        setError(failure);
        // Another device may have deleted the chosen folder, so load the folders again.
        void folders.refresh();
        return false;
      }
    });
    return isDone ?? false;
  }

  return {
    folders,
    areKnown,
    folderId,
    folderName: folder?.name,
    choose,
    error,
    clearError: () => setError(''),
    /** False while the folders are loading, or if the chosen folder was deleted elsewhere. */
    canSave: areKnown && !latest.loading && (folderId === 0 || folder !== undefined),
    attempt,
    /** Chooses the folder with this name, and creates it if there is none. Returns whether that was possible. */
    async createFolder(name: string): Promise<boolean> {
      const nameOf = (text: string) => text.toLocaleLowerCase(language);
      const existing = folders.value!.find((each) => nameOf(each.name) === nameOf(name));
      if (existing) {
        choose(existing.id);
        return true;
      }
      return attempt(async () => {
        const created = await knowledgeFoldersApi.createKnowledgeFolder(name);
        folders.replace([created, ...folders.value!]);
        choose(created.id);
      }, t('knowledge.saveFailed'));
    },
    /**
     * Returns the folder and the tags to save, or undefined if there is no change. A moment that isn't in the knowledge
     * yet is added to it, even without a folder.
     */
    changedKnowledge: (): MomentKnowledge | undefined =>
      knowledge && chosenId === undefined
        ? undefined
        : { folder_id: folder?.id, folder_name: folder?.name, tags: knowledge?.tags ?? [] },
  };
}
