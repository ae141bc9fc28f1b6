import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { momentsApi } from '#models/moments/api.ts';
import type { Moment, MomentType } from '#models/moments/moment.ts';
import { onMomentDeletion } from '#models/moments/momentChanges.ts';
import { useQueryParam } from '#routing/navigation.ts';
import { isNobodyWriting } from '#ui/environment/isNobodyWriting.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useLoadedList } from '#ui/status/useLoadedList.ts';
import { knowledgeFoldersApi } from '../api.ts';
import type { KnowledgeFolderRecord } from '../calls.ts';

export const knowledgeTypes = [
  'conversation',
  'note',
  'image',
  'file',
  'link',
  'feed',
  'reflection',
  'multimodal',
] as const satisfies MomentType[];

const partSize = 50;

/** The search begins when the user hasn't typed for this time. */
const searchDelayMs = 250;

interface Known {
  items: Moment[];
  has_more: boolean;
  folders: KnowledgeFolderRecord[];
}

/** Loads entries from the position `first` on, until there are at least `count` of them or no more exist. */
async function readEntries(
  filter: Parameters<typeof momentsApi.listMoments>[0],
  first: number,
  count: number,
): Promise<Omit<Known, 'folders'>> {
  // If entries are added between two requests, some entries arrive twice, so remove duplicates.
  const items = new Map<number, Moment>();
  let offset = first;
  for (;;) {
    const part = { offset, limit: partSize, knowledge_only: true };
    const { moments, has_more } = await momentsApi.listMoments({ ...filter, ...part });
    for (const moment of moments) items.set(moment.id, moment);
    offset += moments.length;
    if (!has_more || moments.length === 0 || items.size >= count)
      return { items: [...items.values()], has_more };
  }
}

/**
 * Loads the folders and the entries of the knowledge base. The search and the filters are kept in the address of the
 * page.
 */
export function useKnowledgeList() {
  const [typed, setTyped] = useQueryParam('q');
  const [query, setQuery] = useState(typed.trim());
  const [folder, setFolder] = useQueryParam('folder');
  const folderId = Number(folder) || 0;
  const chooseFolder = (id: number) => setFolder(id ? String(id) : '');
  const [wantedType, chooseType] = useQueryParam('type');
  const type = knowledgeTypes.find((each) => each === wantedType);
  useEffect(() => {
    const timer = setTimeout(() => setQuery(typed.trim()), searchDelayMs);
    return () => clearTimeout(timer);
  }, [typed]);

  const filter = { query, type, folder_id: folderId || undefined };
  const subject = JSON.stringify(filter);
  /** The number of entries that the user has loaded. A refresh loads as many again. */
  const reach = useRef({ subject, count: 0 });
  const list = useLoadedList(
    subject,
    async (loaded?: Known): Promise<Known> => {
      const offset = loaded?.items.length ?? 0;
      const count = loaded || reach.current.subject !== subject ? 0 : reach.current.count;
      const [entries, folders] = await Promise.all([
        readEntries(filter, offset, count),
        loaded?.folders ?? knowledgeFoldersApi.listKnowledgeFolders(),
      ]);
      reach.current = { subject, count: offset + entries.items.length };
      return { ...entries, folders };
    },
    ({ id }) => id,
  );

  // Reload the list when the user deletes a moment elsewhere, for example in the sidebar.
  const { reload } = list;
  useEffect(() => onMomentDeletion(() => void reload()), [reload]);
  useRevalidation(list.refresh, { canRefresh: isNobodyWriting });

  const [folders, setFolders] = useState<KnowledgeFolderRecord[]>([]);
  const newest = list.value?.folders;
  // Keep the folders while the entries of another folder are loading.
  if (newest && newest !== folders) setFolders(newest);
  const leaveDeletedFolder = useEffectEvent(() => {
    if (folderId && newest?.every(({ id }) => id !== folderId)) chooseFolder(0);
  });
  useEffect(() => leaveDeletedFolder(), [newest]);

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
    filtered: query !== '' || type !== undefined,
    clearFilters() {
      clearQuery();
      chooseType('');
    },
  };
}

export type KnowledgeList = ReturnType<typeof useKnowledgeList>;
