import { useEffect, useEffectEvent, useState } from 'react';
import { keepDraftFiles, readDraftFiles } from '#transport/session/draftFiles.ts';
import { sessionGuard } from '#transport/session/generation.ts';

/**
 * Keeps the files of a draft that belongs to its tab, for the page may start anew before they are sent. `show` gets those
 * of an earlier page.
 */
export function useKeptFiles(
  draft: string,
  files: readonly File[],
  show: (files: File[]) => void,
): void {
  const [readDraft, setReadDraft] = useState<string>();
  const [isSameSession] = useState(() => sessionGuard());
  const take = useEffectEvent((found: File[]) => {
    if (found.length > 0 && files.length === 0) show(found);
    setReadDraft(draft);
  });
  useEffect(() => {
    let isShown = true;
    // A device that keeps none is no reason to bother anybody.
    readDraftFiles(draft, { inTab: true })
      .catch(() => [])
      .then((found) => isShown && take(found));
    return () => void (isShown = false);
  }, [draft]);
  useEffect(() => {
    // What a page is emptied of when its session ends was not taken out by its user.
    if (readDraft === draft && isSameSession())
      keepDraftFiles(draft, files, { inTab: true }).catch(() => {});
  }, [readDraft, draft, files, isSameSession]);
}
