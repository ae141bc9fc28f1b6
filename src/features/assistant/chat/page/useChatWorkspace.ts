import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { createStore, useStore } from 'zustand';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useIsShown } from '#ui/base/useIsShown.ts';
import { useKeptFiles } from '#ui/saving/useKeptFiles.ts';
import { getWorkspaceDraft } from '#ui/saving/workspaceDrafts.ts';
import { useWorkspaceDraft } from '#features/moments/useWorkspaceDraft.ts';
import { useTranslation } from '#texts/texts.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { questionFiles } from '../drafts.ts';
import { createSending } from '../send/sending.ts';
import { withDefaultMoment } from '../send/turnReferences.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';
import { type ChatPlace, type ChatWorkspace, noInput, type TurnInput } from '../workspace.ts';

/** What a page keeps of a turn while the user is at the recorder. */
interface KeptInput {
  threadKey: string;
  turn: TurnInput;
}

/** Under which the input of a page in the workspace is kept. */
function useKeptInputKey({ kind, projectId }: ChatPlace): string | undefined {
  const userId = useAuthStore(({ user }) => user?.id);
  if (kind !== 'thread' || userId === undefined) return undefined;
  return `${userId}:${projectId ?? 'personal'}`;
}

/** What the parts of a chat page share, for as long as the page lasts. */
export function useChatWorkspace(place: ChatPlace): ChatWorkspace {
  const { t } = useTranslation();
  const show = useToast();
  const report = useErrorToast();
  const thread = useActiveThread();
  const { key: threadKey } = thread;
  const keptKey = useKeptInputKey(place);
  const field = useRef<HTMLTextAreaElement>(null);

  const isShown = useIsShown();
  const [input] = useState(() => {
    const kept = getWorkspaceDraft<KeptInput>(keptKey);
    return createStore(() => (kept?.threadKey === threadKey ? kept.turn : noInput));
  });
  const turn = useStore(input);
  const kept = useMemo(() => ({ threadKey, turn }), [threadKey, turn]);
  useWorkspaceDraft(keptKey, kept);

  const { defaultMoment } = place;
  const shownKey = useRef(threadKey);
  const beginInput = useEffectEvent(() => {
    const isNewThread = shownKey.current !== threadKey;
    shownKey.current = threadKey;
    input.setState(({ moments, ...others }) => ({
      attachments: isNewThread ? [] : others.attachments,
      document: isNewThread ? undefined : others.document,
      skill: isNewThread ? undefined : others.skill,
      moments: withDefaultMoment(isNewThread ? [] : moments, defaultMoment),
    }));
  });
  useEffect(() => beginInput(), [threadKey, defaultMoment]);
  useKeptFiles(questionFiles(thread), turn.attachments, (attachments) =>
    input.setState({ attachments }),
  );

  const sending = useMemo(
    () => createSending(place, input, { show, report, t, isShown }),
    [place, input, show, report, t, isShown],
  );
  return useMemo(() => ({ place, input, sending, field }), [place, input, sending]);
}
