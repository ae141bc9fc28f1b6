import { useEffect } from 'react';
import { offerWorkspaceDraft } from '#ui/saving/workspaceDrafts.ts';

/** Keeps the draft of a composer when the workspace switches views. Give the same object while nothing has changed. */
export function useWorkspaceDraft(key: string | undefined, draft: object): void {
  useEffect(() => (key === undefined ? undefined : offerWorkspaceDraft(key, draft)), [key, draft]);
}
