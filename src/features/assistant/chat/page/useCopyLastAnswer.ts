/*
 * Finds the newest finished answer in the active thread and puts it on the clipboard as text and
 * HTML. The lookup reads the store directly instead of subscribing, so it works outside components
 * and sees the messages as they are at the time of the call.
 */
import { useTranslation } from '#i18n/texts.ts';
import { copyFormattedText } from '#ui/environment/copyText.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { chatMessageDisplayText } from '../../references/displayText.ts';
import { useChatStore } from '../chatStore.ts';
import { activeThread } from '../threads/threadLists.ts';
import { answerHtml } from './writtenThread.ts';

/** Returns the text of the newest complete answer. */
export function lastAnswer(): string | undefined {
  const { messages } = activeThread(useChatStore.getState());
  // Search from the end and skip answers that are pending or blank. With a finished answer, a
  // question and a pending answer, the finished one is returned.
  const answered = messages.findLast(
    (message) =>
      message.role === 'assistant' &&
      !message.pending &&
      chatMessageDisplayText(message).trim() !== '',
  );
  return answered && chatMessageDisplayText(answered);
}

/** Returns a function that copies the newest complete answer with its formatting. */
export function useCopyLastAnswer(): () => Promise<void> {
  const { t } = useTranslation();
  const show = useToast();
  const report = useErrorToast();
  return async () => {
    const answer = lastAnswer();
    if (answer === undefined) return;
    try {
      await copyFormattedText(Promise.resolve(answer), Promise.resolve(answerHtml(answer)));
      show(t('ui2.threadView.header.copied'), 'success');
    } catch (failure) {
      report(failure, { fallback: t('ui2.threadView.header.copyFailed') });
    }
  };
}
