import { type WordsOnDevice, storedDraft } from '#ui/saving/storedDraft.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import type { SheetMode } from './composeModes.ts';

/** What was typed into a sheet so far. */
export interface CaptureDraft {
  title: string;
  text: string;
  uri: string;
  files: File[];
  folderId?: number;
  /** It is on its way, also when the user has left its page and come back. */
  isSaving?: boolean;
}

const nothing: CaptureDraft = { title: '', text: '', uri: '', files: [] };

const wordsOf = ({ title, uri, text }: CaptureDraft): string =>
  [title, uri, text].filter((part) => part.trim()).join('\n\n');

/** The drafts of the sheets. They outlive the sheets and their page, until they are saved. */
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
