import { useEffect, useMemo, useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { chatInputTooLong, isChatInputTooLong } from '#ui/form/chatInputLimit.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import type { ConferenceTranscriptQuote } from '../session/transcriptQuote.ts';
import { conferenceChatApi } from './client/api.ts';
import {
  type ConversationState,
  conferenceConversation,
  emptyConversation,
  isQuoteStale,
} from './conversation.ts';

export interface ConferenceChatModel extends Omit<ConversationState, 'unanswered'> {
  canRetry: boolean;
  /** Tells whether there is an answer, as `retry` does. */
  send: (text: string, quote?: ConferenceTranscriptQuote) => Promise<boolean>;
  retry: () => Promise<boolean>;
  /** Stops the answer. */
  cancel: () => void;
  reload: () => Promise<void>;
}

/** The visitor's conversation with the assistant of a session. */
export function useConferenceChat(
  slug: string,
  sessionId: number,
  onTranscriptStale: () => void,
): ConferenceChatModel {
  const { t } = useTranslation();
  const toast = useToast();
  const report = useErrorToast();
  const place = `${slug}/${sessionId}`;
  const [shown, setShown] = useState({ place, state: emptyConversation });
  const conversation = useMemo(
    () =>
      conferenceConversation({ slug, sessionId }, conferenceChatApi, (state) =>
        setShown({ place, state }),
      ),
    [slug, sessionId, place],
  );
  useEffect(() => {
    void conversation.reload();
    return conversation.leave;
  }, [conversation]);

  async function answered(asking: Promise<boolean>): Promise<boolean> {
    try {
      return await asking;
    } catch (failure) {
      if (isQuoteStale(failure)) onTranscriptStale();
      report(failure, { message: t('errors.profileChatFailed') });
      return false;
    }
  }

  const { unanswered, ...state } = shown.place === place ? shown.state : emptyConversation;
  return {
    ...state,
    canRetry: unanswered !== undefined && state.acceptingMessages,
    async send(text, quote) {
      if (!isChatInputTooLong(text)) return answered(conversation.ask(text, quote));
      toast(chatInputTooLong(), 'info');
      return false;
    },
    retry: () => answered(conversation.askAgain()),
    cancel: conversation.cancel,
    reload: () => conversation.reload(),
  };
}
