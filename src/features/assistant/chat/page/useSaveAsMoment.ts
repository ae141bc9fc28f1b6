/*
 * Turns the active thread into a moment: creates it on the service, processes it, reloads the list
 * of moments, reports the outcome and opens the moment if the user is still in the thread.
 * Progress is kept in the shared thread activity by thread key, so it outlasts a switch to another
 * thread.
 */
import { useNavigate } from 'react-router';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { isNoSpeechError } from '#models/moments/noSpeech.ts';
import { appRoutes } from '#routing/paths.ts';
import { withIdempotencyKey } from '#transport/calls/withIdempotencyKey.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { awaitsMomentContent } from '../../proposals/momentDraft.ts';
import { chatSessionsApi } from '../api.ts';
import { useChatStore } from '../chatStore.ts';
import { useThreadActivity } from '../threadActivity.ts';
import { activeThread } from '../threads/threadLists.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';

const createMoment = withIdempotencyKey(({ key }, threadId: string) =>
  chatSessionsApi.createMomentFromChatSession(threadId, { idempotency_key: key }),
);

/** Processes the new moment and returns the result. */
async function outcomeOf(momentId: number): Promise<'done' | 'noSpeech' | 'failed'> {
  try {
    await useMomentStore.getState().processMoment(momentId);
    return 'done';
  } catch (failure) {
    // Return failures as a result instead of throwing, because the moment already exists by now
    // and the caller still has to reload the list and open it.
    return isNoSpeechError(failure) ? 'noSpeech' : 'failed';
  }
}

/** Returns a function that saves the thread as a moment, and whether this is possible now. */
export function useSaveAsMoment() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const show = useToast();
  const report = useErrorToast();
  const { key, threadId, isEmpty, answering } = useActiveThread();
  const saving = useThreadActivity(({ exporting }) => key in exporting);
  const asksForContent = useChatStore((state) =>
    awaitsMomentContent(activeThread(state).proposals),
  );
  const waits = answering || asksForContent;

  function setSaving(isSaving: boolean): void {
    // Remove the entry instead of setting it to false, since `saving` only checks whether the key
    // is present. The other entries are kept, so threads can be saved independently.
    useThreadActivity.setState(({ exporting: { [key]: _before, ...others } }) => ({
      exporting: isSaving ? { ...others, [key]: true } : others,
    }));
  }

  async function save(): Promise<void> {
    if (!threadId || saving || waits) return;
    const startedOn = window.location.pathname;
    setSaving(true);
    try {
      // Use a new idempotency key after each new message. With the old key, the service would return the moment without
      // the new messages.
      const { messages } = activeThread(useChatStore.getState());
      // The second argument changes with the number of messages, for example from "4 messages" to
      // "6 messages". A repeated attempt without new messages passes the same text again.
      const { moment } = await createMoment(threadId, `${messages.length} messages`);
      const outcome = await outcomeOf(moment.id);
      await useMomentStore.getState().loadMoments();
      if (outcome === 'noSpeech') show(t('momentProcessing.noSpeechTitle'), 'info');
      else if (outcome === 'done') show(t('chat.savedAsMoment'), 'success');
      else show(t('chat.savedAsMomentProcessingFailed'), 'error');
      // Check the thread as well as the path, because the active thread can change without a
      // change of address.
      const isStillThere =
        window.location.pathname === startedOn && activeThread(useChatStore.getState()).key === key;
      if (isStillThere) void navigate(appRoutes.moment(moment.id));
    } catch (failure) {
      report(failure, { fallback: t('ui2.threadView.turn.saveFailed') });
    } finally {
      setSaving(false);
    }
  }

  return { save, saving, waits, possible: threadId !== undefined && !isEmpty };
}
