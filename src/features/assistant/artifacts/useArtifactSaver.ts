import { useRef } from 'react';
import { sessionGuard } from '#transport/session/generation.ts';
import { inDocumentTurn } from '#ui/saving/documentTurns.ts';
import { useKeptWords } from '#ui/saving/useKeptWords.tsx';
import { useChatStore } from '../chat/chatStore.ts';
import type { ProfileChatArtifact } from '../chat/records.ts';
import { createArtifactSaver } from './artifactSaver.ts';
import type { ArtifactDraft } from './useArtifactDraft.ts';

/**
 * Saves what is written in a file. Whoever has left it may be writing in another by now, or in the same one again, and
 * hears of the outcome only where that is in danger.
 */
export function useArtifactSaver() {
  const keepWords = useKeptWords();
  /** For as long as the same revision is written over. */
  const saver = useRef<{ writing: string; save: ReturnType<typeof createArtifactSaver> }>(
    undefined,
  );
  const visit = useRef({});

  /** Returns what tells whether the user is still at the file that is open now. */
  function followVisit(): () => boolean {
    const { current } = visit;
    return () => visit.current === current;
  }

  function saverOf(artifact: ProfileChatArtifact) {
    const writing = `${artifact.artifact_id} ${artifact.revision}`;
    if (saver.current?.writing !== writing)
      saver.current = { writing, save: createArtifactSaver(artifact) };
    return saver.current.save;
  }

  return {
    followVisit,
    leave: () => void (visit.current = {}),
    /** Returns the saved file, or why there is nothing to show: somebody else's text, or that its writer has left. */
    async save(
      artifact: ProfileChatArtifact,
      source: string,
      draft: ArtifactDraft,
    ): Promise<ProfileChatArtifact | 'conflict' | 'left'> {
      const isStillOpen = followVisit();
      const isSameSession = sessionGuard();
      const save = saverOf({ ...artifact, revision: draft.base ?? artifact.revision });
      const sending = inDocumentTurn(artifact.artifact_id, () =>
        save({ source, title: draft.newTitle }),
      );
      void draft.follow(sending.then(Boolean, () => false));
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
