import { useEffect, useState } from 'react';
import { momentsApi } from '#records/moments/api.ts';
import type { Moment, MomentType } from '#records/moments/moment.ts';
import { isNobodyWriting } from '#ui/environment/isNobodyWriting.ts';
import { useKeptFresh } from '#ui/environment/keepFresh.ts';
import { useLoadedList } from '#ui/status/useLoadedList.ts';
import { knowledgeFoldersApi } from '../api.ts';
import type { KnowledgeFolderRecord } from '../calls.ts';

const partSize = 50;

/** How long the user must pause, in milliseconds, before the typed words are looked for. */
const pause = 250;

interface Known {
  items: Moment[];
  has_more: boolean;
  folders: KnowledgeFolderRecord[];
}

/** What is filed as knowledge, as far as the user wants to see it. */
export function useKnowledgeList() {
  const [typed, setTyped] = useState('');
  const [query, setQuery] = useState('');
  const [folderId, chooseFolder] = useState(0);
  const [type, chooseType] = useState<MomentType | ''>('');
  useEffect(() => {
    const timer = setTimeout(() => setQuery(typed.trim()), pause);
    return () => clearTimeout(timer);
  }, [typed]);

  const filter = { query, type: type || undefined, folder_id: folderId || undefined };
  const list = useLoadedList(
    JSON.stringify(filter),
    async (known?: Known): Promise<Known> => {
      const part = { offset: known?.items.length, limit: partSize };
      const [{ moments, has_more }, folders] = await Promise.all([
        momentsApi.listMoments({ ...filter, ...part, knowledge_only: true }),
        known?.folders ?? knowledgeFoldersApi.listKnowledgeFolders(),
      ]);
      return { items: moments, has_more, folders };
    },
    ({ id }) => id,
  );

  useKeptFresh(list.refresh, { canRefresh: () => isNobodyWriting() && !list.hasReadOn });

  const [folders, setFolders] = useState<KnowledgeFolderRecord[]>([]);
  // They stay while what lies in another folder is loaded.
  if (list.value && list.value.folders !== folders) {
    setFolders(list.value.folders);
    // It was deleted elsewhere.
    if (list.value.folders.every(({ id }) => id !== folderId)) chooseFolder(0);
  }

  function clearQuery(): void {
    setTyped('');
    setQuery('');
  }
  return {
    list,
    folders,
    folder: folders.find(({ id }) => id === folderId),
    folderId,
    chooseFolder,
    type,
    chooseType,
    typed,
    setTyped,
    clearQuery,
    filtered: query !== '' || type !== '',
    clearFilters() {
      clearQuery();
      chooseType('');
    },
  };
}

export type KnowledgeList = ReturnType<typeof useKnowledgeList>;
