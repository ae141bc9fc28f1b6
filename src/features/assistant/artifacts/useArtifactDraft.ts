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
  /** The user's unsaved text from before a conflict. It is kept while the newest revision is shown. */
  rescuedText?: string;
}

const joined = (texts: (string | undefined)[]): string => texts.filter(Boolean).join('\n\n');

/** Manages the user's unsaved changes to a file. */
export function useArtifactDraft(artifact?: ProfileChatArtifact) {
  const [draft, setDraft] = useState<Draft>({ isEditing: false });
  const { readText, title, rescuedText } = draft;
  const name = normalizeName(title ?? '');
  const newTitle = name && name !== artifact?.title ? name : undefined;
  const changed = readText !== undefined || newTitle !== undefined;
  const unsaved = changed || rescuedText !== undefined;
  const unsavedText = useUnsavedText(() => joined([readText?.(), rescuedText]) || (title ?? ''), {
    isChanged: unsaved,
  });

  return {
    ...draft,
    title: title ?? artifact?.title ?? '',
    newTitle,
    changed,
    unsaved,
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
    /** Runs a save. If the user leaves the page meanwhile, the unsaved text is offered to them only if the save fails. */
    submit: (save: () => Promise<boolean>) =>
      // The save doesn't contain the rescued text, so offer this text even if the save succeeds.
      rescuedText === undefined ? unsavedText.submit(save) : save(),
    /** Deletes the stored text, so that it isn't offered again when the user leaves the page. The draft itself stays. */
    discardText: unsavedText.discard,
    /** Ends editing after a save. Keeps the rescued text. */
    endSaved: () => setDraft((now) => ({ isEditing: false, rescuedText: now.rescuedText })),
    /** Ends editing, and removes the changes and the rescued text. */
    reset: () => setDraft({ isEditing: false }),
    /** Ends editing and rescues the typed text, so that the newest revision can be shown. */
    rescue: () =>
      setDraft({ isEditing: false, rescuedText: joined([readText?.(), rescuedText]) || undefined }),
    /** Continues editing the rescued text, based on the newest revision. */
    editRescued() {
      unsavedText.noteChange();
      setDraft({ isEditing: true, base: artifact?.revision, readText: () => rescuedText! });
    },
  };
}

export type ArtifactDraft = ReturnType<typeof useArtifactDraft>;
