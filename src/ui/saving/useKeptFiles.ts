import { useEffect, useEffectEvent, useState } from 'react';
import { keepDraftFiles, readDraftFiles } from '#transport/session/draftFiles.ts';
import { sessionGuard } from '#transport/session/generation.ts';

/**
 * Stores the files of a draft for this tab, because the page may be reloaded before they are sent. `show` receives the
 * files that were stored before a reload.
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
    // If the device can't store files, the user needn't know.
    readDraftFiles(draft, { inTab: true })
      .catch(() => [])
      .then((found) => isShown && take(found));
    return () => void (isShown = false);
  }, [draft]);
  useEffect(() => {
    // The page removes all files when the session ends. Don't store this change, because the user hasn't removed the
    // files.
    if (readDraft === draft && isSameSession())
      keepDraftFiles(draft, files, { inTab: true }).catch(() => {});
  }, [readDraft, draft, files, isSameSession]);
}
