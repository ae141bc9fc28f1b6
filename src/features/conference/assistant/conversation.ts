import { abortableDelay } from '#base/abortable.ts';
import { backoffDelay } from '#base/backoffDelay.ts';
import { randomUuid } from '#base/random.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import type { ConferenceTranscriptQuote } from '../session/transcriptQuote.ts';
import { cleanConferenceAnswer } from './cleanAnswer.ts';
import type { conferenceChatApi } from './client/api.ts';
import { ConferenceChatError } from './client/chatError.ts';
import type { ConferenceChatHistoryRecord, ConferenceChatMessageRecord } from './client/records.ts';

export interface ConferenceChatMessage extends ConferenceChatMessageRecord {
  /** Set while the answer is still arriving. */
  pending?: boolean;
  /** Set when the assistant has not answered this question. */
  failed?: boolean;
}

export interface ConversationState {
  messages: ConferenceChatMessage[];
  /** Empty until the service has created the conversation. */
  conversationId: string;
  /** Whether the assistant takes questions. Undefined until the history has loaded. */
  acceptingMessages?: boolean;
  /** Set while the history is loading. */
  loading: boolean;
  chatting: boolean;
  /** Message of the last failure, which is shown to the visitor. Empty without a failure. */
  error: string;
  /** The last question if it failed, so that the visitor can send it again. */
  unanswered?: { text: string; quote?: ConferenceTranscriptQuote };
}

export const emptyConversation: ConversationState = {
  messages: [],
  conversationId: '',
  loading: true,
  chatting: false,
  error: '',
};

interface AnswerRequest {
  /** Identifies the question if it is sent again. */
  key: string;
  /** Id of the message that shows the answer. */
  answer: string;
  quote?: ConferenceTranscriptQuote;
  signal: AbortSignal;
}

const historyLength = 100;
/** How often the history is read to find a late answer. All attempts together take about a minute. */
const maxHistoryReads = 6;

const codeOf = (failure: unknown): string =>
  failure instanceof ConferenceChatError ? failure.code : '';

/** Whether the service refused a question because the quoted transcript line has changed. */
export const isQuoteStale = (failure: unknown): boolean =>
  codeOf(failure) === 'CONFERENCE_CHAT_TRANSCRIPT_STALE';

/** Manages a visitor's chat with the assistant of a session. Calls `show` after each change. */
export function conferenceConversation(
  { slug, sessionId }: { slug: string; sessionId: number },
  api: Pick<typeof conferenceChatApi, 'getConferenceChatHistory' | 'streamConferenceChat'>,
  show: (state: ConversationState) => void,
) {
  let state = emptyConversation;
  /** Aborted when a newer load begins, or when a question is asked that would be missing in the response. */
  let historyLoad = new AbortController();
  /** Set while an answer arrives. */
  let answering: AbortController | undefined;

  function change(step: Partial<ConversationState>): void {
    state = { ...state, ...step };
    show(state);
  }
  const changeMessage = (id: string, step: (message: ConferenceChatMessage) => object) =>
    change({
      messages: state.messages.map((message) =>
        message.message_id === id ? { ...message, ...step(message) } : message,
      ),
    });

  const readHistory = () =>
    api.getConferenceChatHistory(slug, sessionId, {
      conversation_id: state.conversationId || undefined,
      limit: historyLength,
    });
  const showHistory = (history: ConferenceChatHistoryRecord) =>
    change({
      conversationId: history.conversation_id,
      acceptingMessages: history.accepting_messages,
      messages: history.messages.map((message) =>
        message.role === 'assistant'
          ? { ...message, content: cleanConferenceAnswer(message.content) }
          : message,
      ),
      error: '',
      unanswered: undefined,
    });

  /** Aborts the running load of the history, and returns the signal for a new one. */
  function beginHistoryLoad(): AbortSignal {
    historyLoad.abort();
    historyLoad = new AbortController();
    return historyLoad.signal;
  }

  async function loadHistory(signal: AbortSignal): Promise<void> {
    try {
      const history = await readHistory();
      if (!signal.aborted) showHistory(history);
    } catch (failure) {
      if (!signal.aborted) change({ error: errorMessage(failure) });
    }
    if (!signal.aborted) change({ loading: false });
  }

  /** Loads the history until the last question has an answer, because the service may still be writing the answer. */
  async function findAnswer(signal: AbortSignal): Promise<void> {
    for (let look = 0; look < maxHistoryReads && !signal.aborted; look += 1) {
      const last = state.messages.at(-1);
      if (last?.role !== 'user' || last.failed) return;
      await abortableDelay(backoffDelay(look), signal);
      await loadHistory(signal);
    }
  }

  async function reload(): Promise<void> {
    const signal = beginHistoryLoad();
    change({ loading: true });
    await loadHistory(signal);
    findAnswer(signal).catch(() => {});
  }

  /** Shows the question and an empty answer at once. Returns the ids of both messages. */
  function showQuestion(key: string, content: string, quote?: ConferenceTranscriptQuote) {
    const question = `local-user-${key}`;
    const answer = `local-assistant-${key}`;
    const said = { sources: [], created_at: new Date().toISOString() };
    change({
      chatting: true,
      error: '',
      unanswered: undefined,
      messages: [
        ...state.messages.filter(({ failed }) => !failed),
        { ...said, message_id: question, role: 'user', content, transcript: quote },
        { ...said, message_id: answer, role: 'assistant', content: '', pending: true },
      ],
    });
    return { question, answer };
  }

  /** Sends a question, and shows the answer in the message with the id `answer` while it arrives. */
  async function streamAnswer(
    message: string,
    { key, answer, quote, signal }: AnswerRequest,
  ): Promise<void> {
    const showMore = (delta: string) =>
      changeMessage(answer, ({ content }) => ({ content: cleanConferenceAnswer(content + delta) }));
    const send = () => {
      const conversation_id = state.conversationId || undefined;
      const question = { slug, session_id: sessionId, conversation_id, message, transcript: quote };
      return api.streamConferenceChat(question, showMore, signal, key);
    };
    const { conversation_id, text, sources } = await send().catch((failure: unknown) => {
      if (codeOf(failure) !== 'CONFERENCE_CHAT_NOT_FOUND') throw failure;
      // The conversation belonged to a user who has signed out in another window, so begin a new one.
      change({ conversationId: '' });
      return send();
    });
    change({ conversationId: conversation_id });
    const content = cleanConferenceAnswer(text);
    changeMessage(answer, () => ({ content, sources, pending: false }));
  }

  /**
   * Sends a question and shows the answer while it arrives. Returns false if the question can't be sent now or the
   * visitor stops the answer. Throws if the assistant fails.
   */
  async function ask(text: string, quote?: ConferenceTranscriptQuote): Promise<boolean> {
    const message = text.trim();
    if (!message || answering || !state.acceptingMessages) return false;
    const running = new AbortController();
    const { signal } = running;
    answering = running;
    historyLoad.abort();
    const key = randomUuid();
    const { question, answer } = showQuestion(key, message, quote);
    try {
      await streamAnswer(message, { key, answer, quote, signal });
      await readHistory().then(showHistory, () => {});
      return true;
    } catch (failure) {
      if (signal.aborted) {
        changeMessage(answer, () => ({ pending: false }));
        return false;
      }
      change({
        acceptingMessages: codeOf(failure) !== 'CONFERENCE_CHAT_CLOSED',
        messages: state.messages.filter(({ message_id }) => message_id !== answer),
        error: errorMessage(failure),
        unanswered: { text: message, quote: isQuoteStale(failure) ? undefined : quote },
      });
      changeMessage(question, () => ({ failed: true }));
      throw failure;
    } finally {
      if (answering === running) {
        answering = undefined;
        change({ chatting: false, loading: false });
        // After the visitor has stopped an answer, load the part that the service has stored.
        if (signal.aborted) void loadHistory(beginHistoryLoad());
      }
    }
  }

  return {
    reload,
    ask,
    async askAgain(): Promise<boolean> {
      const { unanswered } = state;
      return unanswered ? ask(unanswered.text, unanswered.quote) : false;
    },
    cancel: () => answering?.abort(),
    /** Loads the history. Skipped after a failed question, so that the visitor can still send the question again. */
    enter(): void {
      if (!state.unanswered) void reload();
    },
    /** Stops the current answer, and ignores responses to running requests. */
    leave(): void {
      historyLoad.abort();
      const running = answering;
      // `ask` must not load the history again.
      answering = undefined;
      running?.abort();
      change({ chatting: false, loading: false });
    },
  };
}
