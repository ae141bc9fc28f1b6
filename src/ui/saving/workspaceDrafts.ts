import { onSessionReset } from '#transport/session/generation.ts';

const saveDrafts = 'vorlane:workspace-save-draft';

/** What composers had begun when the user left them. */
const drafts = new Map<string, object>();
onSessionReset(() => drafts.clear());

/** Asks the open composers to keep their unsent texts. */
export const requestWorkspaceDrafts = (): void => void window.dispatchEvent(new Event(saveDrafts));

/** Keeps the draft when it is asked for, in place of an earlier one. Returns the function that ends it. */
export function offerWorkspaceDraft(key: string, draft: object): () => void {
  const save = () => void drafts.set(key, draft);
  drafts.delete(key);
  window.addEventListener(saveDrafts, save);
  return () => window.removeEventListener(saveDrafts, save);
}

/** What the composer of this key had kept. Only that composer knows its form. */
export const getWorkspaceDraft = <Draft extends object>(key?: string): Draft | undefined =>
  key === undefined ? undefined : (drafts.get(key) as Draft | undefined);
