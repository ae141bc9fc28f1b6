import { createSessionStore } from '#transport/session/sessionStore.ts';
import { type WordsOnDevice, storedDraft } from '#ui/saving/storedDraft.ts';
import type { SheetMode } from './composeModes.ts';

/** The unsaved content of a form for new content: a link, or a text with files. */
export interface CaptureDraft {
  title: string;
  text: string;
  uri: string;
  files: File[];
  folderId?: number;
  /** Whether the draft is being saved. Saving continues while the user visits other pages. */
  isSaving?: boolean;
}

const nothing: CaptureDraft = { title: '', text: '', uri: '', files: [] };

const wordsOf = ({ title, uri, text }: CaptureDraft): string =>
  [title, uri, text].filter((part) => part.trim()).join('\n\n');

/** Holds the draft of each form until the draft has been saved, even if the form or its page is closed. */
export const useCaptureDrafts = createSessionStore(
  (): Record<SheetMode, CaptureDraft> => ({ multimodal: nothing, link: nothing }),
  (set, get) => {
    const onDevice = new Map<SheetMode, WordsOnDevice>();
    const mark = (mode: SheetMode, isSaving: boolean) =>
      set((drafts) => ({ [mode]: { ...drafts[mode], isSaving } }));
    return {
      changeDraft(mode: SheetMode, part: Partial<CaptureDraft>): void {
        const draft = { ...get()[mode], ...part };
        set({ [mode]: draft });
        const words = onDevice.get(mode) ?? storedDraft({ kind: 'note', name: mode });
        onDevice.set(mode, words);
        if (wordsOf(draft)) words.note(() => wordsOf(draft));
        else words.remove();
      },
      async submitDraft(mode: SheetMode, submit: () => Promise<boolean>): Promise<boolean> {
        if (get()[mode].isSaving) return false;
        mark(mode, true);
        const isSaved = await submit().finally(() => mark(mode, false));
        if (!isSaved) return false;
        set({ [mode]: nothing });
        onDevice.get(mode)?.remove();
        return true;
      },
    };
  },
);
