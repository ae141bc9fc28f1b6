/*
 * Ties one conversation object to a component: the conversation receives `show` to publish its
 * state, and the hook returns that state together with functions that hand over to the
 * conversation. Sending and retrying both pass through `answered`, which turns a rejection into a
 * toast and `false`, so callers have nothing to catch.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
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
  /** Resolves to `true` if the assistant has answered. */
  send: (text: string, quote?: ConferenceTranscriptQuote) => Promise<boolean>;
  retry: () => Promise<boolean>;
  cancel: () => void;
  reload: () => Promise<void>;
}

/**
 * Returns the visitor's chat with the assistant of a session. The hook keeps its first session, so the component needs
 * another `key` for another session.
 */
export function useConferenceChat(
  slug: string,
  sessionId: number,
  onTranscriptStale: () => void,
): ConferenceChatModel {
  const { t } = useTranslation();
  const report = useErrorToast();
  const [{ unanswered, ...state }, show] = useState(emptyConversation);
  const [conversation] = useState(() =>
    conferenceConversation({ slug, sessionId }, conferenceChatApi, show),
  );
  useEffect(() => {
    conversation.enter();
    // Passes on `leave` detached from its object, so it must work without `this`. The same holds
    // for `cancel` and `reload` below.
    return conversation.leave;
  }, [conversation]);

  async function answered(asking: Promise<boolean>): Promise<boolean> {
    try {
      return await asking;
    } catch (failure) {
      // A stale quote gets the toast as well as the callback.
      if (isQuoteStale(failure)) onTranscriptStale();
      report(failure, { message: t('errors.profileChatFailed') });
      return false;
    }
  }

  // `unanswered` stays inside the hook and shows only as `canRetry`. Retrying needs
  // `acceptingMessages` to be exactly `true`, so an unknown value disables it.
  return {
    ...state,
    canRetry: unanswered !== undefined && state.acceptingMessages === true,
    send: (text, quote) => answered(conversation.ask(text, quote)),
    retry: () => answered(conversation.askAgain()),
    cancel: conversation.cancel,
    reload: conversation.reload,
  };
}
