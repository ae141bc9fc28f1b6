/*
 * Prepares the active thread's draft and bundles the place, the sending functions and the text
 * field's ref for the chat's components. The draft lives in the chat store under the thread's key,
 * so both draft effects run again when the active thread changes.
 */
import { useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { MomentContext } from '#routing/assistantTask.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useChatStore } from '../chatStore.ts';
import type { ChatPlace } from '../place.ts';
import { createSending } from '../send/sending.ts';
import { withDefaultMoment } from '../send/turnReferences.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';
import type { ChatWorkspace } from '../workspace.ts';

/** Returns the objects that all parts of a chat page share. */
export function useChatWorkspace(place: ChatPlace): ChatWorkspace {
  const { t } = useTranslation();
  const show = useToast();
  const report = useErrorToast();
  const { key } = useActiveThread();
  const field = useRef<HTMLTextAreaElement>(null);

  const { changeDraft, restoreText } = useChatStore.getState();
  useLayoutEffect(() => restoreText(key), [restoreText, key]);

  const { defaultMoment } = place;
  const beginWith = useEffectEvent((moment: MomentContext) => {
    // The returned cleanup keeps the key of this run. After a switch from thread A to B, it
    // therefore takes the moment out of A's draft, not B's. It compares by identity, so other
    // moments in the draft stay.
    changeDraft(key, ({ moments }) => ({ moments: withDefaultMoment(moments, moment) }));
    // Remove the moment from the question when the user opens another page.
    return () =>
      changeDraft(key, ({ moments }) => ({
        moments: moments.filter((each) => each !== moment),
      }));
  });
  useEffect(() => (defaultMoment ? beginWith(defaultMoment) : undefined), [key, defaultMoment]);

  const sending = useMemo(
    () => createSending(place, { show, report, t }),
    [place, show, report, t],
  );
  return useMemo(() => ({ place, sending, field }), [place, sending]);
}
