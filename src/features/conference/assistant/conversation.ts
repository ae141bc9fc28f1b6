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
  /** Number of the latest request for the history. Responses to earlier requests are ignored. */
  let readings = 0;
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

  /** Reads the history again. Returns false if a newer request has begun before the response. */
  async function readAgain(): Promise<boolean> {
    const reading = ++readings;
    try {
      const history = await readHistory();
      if (reading === readings) showHistory(history);
    } catch (failure) {
      if (reading === readings) change({ error: errorMessage(failure) });
    }
    if (reading !== readings) return false;
    change({ loading: false });
    return true;
  }

  /** Reads the history until the last question has an answer, because the service may still be writing the answer. */
  async function findAnswer(): Promise<void> {
    for (let look = 0; look < maxHistoryReads; look += 1) {
      const last = state.messages.at(-1);
      if (last?.role !== 'user' || last.failed) return;
      const reading = readings;
      await abortableDelay(backoffDelay(look));
      if (reading !== readings || !(await readAgain())) return;
    }
  }

  async function reload(): Promise<void> {
    change({ loading: true });
    if (await readAgain()) void findAnswer();
  }

  /** Shows the question and an empty answer at once. Returns the ids of both messages. */
  function begin(key: string, content: string, quote?: ConferenceTranscriptQuote) {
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

  /**
   * Sends a question and shows the answer while it arrives. Returns false if the question can't be sent now or the
   * visitor stops the answer. Throws if the assistant fails.
   */
  async function ask(text: string, quote?: ConferenceTranscriptQuote): Promise<boolean> {
    const message = text.trim();
    if (!message || answering || !state.acceptingMessages) return false;
    const running = new AbortController();
    answering = running;
    // Ignore responses to earlier requests for the history, because they lack this question.
    readings += 1;
    const key = randomUuid();
    const { question, answer } = begin(key, message, quote);
    const send = () =>
      api.streamConferenceChat(
        {
          slug,
          session_id: sessionId,
          conversation_id: state.conversationId || undefined,
          message,
          transcript: quote,
        },
        (delta) =>
          changeMessage(answer, ({ content }) => ({
            content: cleanConferenceAnswer(content + delta),
          })),
        running.signal,
        key,
      );
    try {
      const { conversation_id, ...answered } = await send().catch((failure: unknown) => {
        if (codeOf(failure) !== 'CONFERENCE_CHAT_NOT_FOUND') throw failure;
        // The conversation belonged to a user who has signed out in another window, so begin a new one.
        change({ conversationId: '' });
        return send();
      });
      change({ conversationId: conversation_id });
      changeMessage(answer, () => ({
        content: cleanConferenceAnswer(answered.text),
        sources: answered.sources,
        pending: false,
      }));
      await readHistory().then(showHistory, () => {});
      return true;
    } catch (failure) {
      if (running.signal.aborted) {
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
        if (running.signal.aborted) void readAgain();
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
      readings += 1;
      const left = answering;
      answering = undefined;
      left?.abort();
      change({ chatting: false, loading: false });
    },
  };
}
