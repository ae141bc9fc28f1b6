import { useRef } from 'react';
import { sessionGuard } from '#transport/session/generation.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import { withDocumentLock } from '#ui/saving/documentTurns.ts';
import { saveBesideOthers } from '#ui/saving/saveBesideOthers.ts';
import { createSharedSaver } from '#ui/saving/sharedSaver.ts';
import { useUnsavedTextToast } from '#ui/saving/useUnsavedTextToast.tsx';
import { useChatStore } from '../chat/chatStore.ts';
import type { ProfileChatArtifact } from '../chat/records.ts';
import { chatArtifactsApi } from './api.ts';
import { type ArtifactContent, loadArtifactContent } from './artifactContent.ts';
import type { ArtifactDraft } from './useArtifactDraft.ts';

interface Texts {
  title: string;
  source: string;
}

/** `title` is undefined if it stays the same. */
type Change = Pick<Texts, 'source'> & Partial<Texts>;

/**
 * Returns a function that saves changes to a file. The function returns the saved file, or undefined if somebody else
 * has saved another text.
 */
function createArtifactSaver(opened: ProfileChatArtifact) {
  const { artifact_id: id } = opened;
  const saver = createSharedSaver<ArtifactContent, Texts, Change>({
    opened: { artifact: opened },
    valueOf: ({ artifact: { title }, source = '' }) => ({ title, source }),
    revisionOf: ({ artifact }) => artifact.revision,
    changeFor: ({ artifact }, { title, source }) => ({
      source,
      title: title === artifact.title ? undefined : title,
    }),
    async send({ source, title }, { artifact: { revision } }) {
      const { updateProfileChatArtifact: update } = chatArtifactsApi;
      return { artifact: await update(id, { base_revision: revision, source, title }), source };
    },
    isOutdated: isStaleEditError,
    readNewest: () => loadArtifactContent(id),
  });

  // Files can't be merged, so different changes by two users are always a conflict.
  const save = saveBesideOthers(saver, () => undefined);
  return async ({ title = opened.title, source }: Change) => {
    const outcome = await save({ title, source });
    if (outcome === 'error') throw new Error('the newest revision cannot be read');
    return outcome === 'saved' ? saver.known().version.artifact : undefined;
  };
}

/**
 * Saves the text of files. If the user closes a file while it is being saved, a message appears only if saving fails.
 */
export function useArtifactSaver() {
  const keepWords = useUnsavedTextToast();
  /**
   * The saver for the revision that is being edited. A retry must use the same saver, which detects that the first
   * attempt was saved although its response was lost.
   */
  const saver = useRef<{ writing: string; save: ReturnType<typeof createArtifactSaver> }>(
    undefined,
  );
  /** A new object for each file that the user opens. */
  const openFile = useRef({});

  /** Returns a function that tells whether the user still has the same file open as now. */
  function openFileGuard(): () => boolean {
    const { current } = openFile;
    return () => openFile.current === current;
  }

  function saverOf(artifact: ProfileChatArtifact) {
    const writing = `${artifact.artifact_id} ${artifact.revision}`;
    if (saver.current?.writing !== writing)
      saver.current = { writing, save: createArtifactSaver(artifact) };
    return saver.current.save;
  }

  return {
    openFileGuard,
    /** Must be called when the user closes the file, so that a save that is still running doesn't change the panel. */
    noteClosing: () => void (openFile.current = {}),
    /**
     * Returns the saved file, `conflict` if somebody else has saved another text, or `left` if the user has closed the
     * file.
     */
    async save(
      artifact: ProfileChatArtifact,
      source: string,
      draft: ArtifactDraft,
    ): Promise<ProfileChatArtifact | 'conflict' | 'left'> {
      const isStillOpen = openFileGuard();
      const isSameSession = sessionGuard();
      const save = saverOf({ ...artifact, revision: draft.base ?? artifact.revision });
      const sending = withDocumentLock(artifact.artifact_id, () =>
        save({ source, title: draft.newTitle }),
      );
      void draft.submit(() => sending.then(Boolean, () => false));
      const saved = await sending.catch((failure: unknown) => {
        if (isStillOpen()) throw failure;
      });
      if (saved) useChatStore.getState().replaceArtifact(saved);
      if (isStillOpen()) return saved ?? 'conflict';
      if (!saved && isSameSession()) keepWords(source);
      return 'left';
    },
  };
}
