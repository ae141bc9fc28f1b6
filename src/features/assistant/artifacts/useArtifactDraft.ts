import { useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { useUnsavedText } from '#ui/saving/useUnsavedText.ts';
import type { ProfileChatArtifact } from '../chat/records.ts';

interface Draft {
  isEditing: boolean;
  /** The revision that the user is editing. It may be older than the newest one. */
  base?: number;
  /**
   * Returns the changed text. Undefined while the text is unchanged. The text is read only when needed, because reading
   * it from the Markdown editor at every key press would slow down typing.
   */
  readText?: () => string;
  title?: string;
}

/** Manages the user's unsaved changes to a file. */
export function useArtifactDraft(artifact?: ProfileChatArtifact) {
  const [draft, setDraft] = useState<Draft>({ isEditing: false });
  const { readText, title } = draft;
  const name = normalizeName(title ?? '');
  const newTitle = name && name !== artifact?.title ? name : undefined;
  const changed = readText !== undefined || newTitle !== undefined;
  const unsavedText = useUnsavedText(() => readText?.() || (title ?? ''), { isChanged: changed });

  return {
    ...draft,
    title: title ?? artifact?.title ?? '',
    newTitle,
    changed,
    edit() {
      unsavedText.noteChange();
      setDraft({ ...draft, isEditing: true, base: changed ? draft.base : artifact?.revision });
    },
    /** Closes the editor, and shows the text as it would be saved. */
    preview() {
      // Read the text now, because the editor disappears.
      const text = readText?.();
      setDraft({
        ...draft,
        isEditing: false,
        readText: text === undefined ? undefined : () => text,
      });
    },
    /**
     * Must be called with each change of the text. If `read` is the same function as before, nothing is rendered again.
     */
    changeText(read: () => string) {
      unsavedText.noteChange();
      setDraft((now) => (now.readText === read ? now : { ...now, readText: read }));
    },
    changeTitle: (typed: string) => setDraft((now) => ({ ...now, title: typed })),
    /** Runs a save, and resolves to whether it was successful. */
    submit: unsavedText.submit,
    /** Deletes the stored text, so that it isn't offered again when the user leaves the page. The draft itself stays. */
    discardText: unsavedText.discard,
    /** Ends editing. Offers the text to the user in a toast, unless it has been saved or discarded. */
    leave() {
      void unsavedText.leave();
      setDraft({ isEditing: false });
    },
  };
}
