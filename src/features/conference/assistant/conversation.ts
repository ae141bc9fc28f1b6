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
  /** Its answer is still coming. */
  pending?: boolean;
  /** Nobody has answered it. */
  failed?: boolean;
}

export interface ConversationState {
  messages: ConferenceChatMessage[];
  /** Empty until the service has named it. */
  conversationId: string;
  /** Whether it takes questions. Not known before the history. */
  acceptingMessages?: boolean;
  /** The history is being read. */
  loading: boolean;
  chatting: boolean;
  /** What failed last, for the reader. */
  error: string;
  /** What can be asked again. */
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
/** How often an answer is looked for. They take a minute. */
const mostLooks = 6;

const codeOf = (failure: unknown): string =>
  failure instanceof ConferenceChatError ? failure.code : '';

/** The service no longer knows the line that the question quotes. */
export const isQuoteStale = (failure: unknown): boolean =>
  codeOf(failure) === 'CONFERENCE_CHAT_TRANSCRIPT_STALE';

/** What a visitor and the assistant of a session say to each other. */
export function conferenceConversation(
  { slug, sessionId }: { slug: string; sessionId: number },
  api: Pick<typeof conferenceChatApi, 'getConferenceChatHistory' | 'streamConferenceChat'>,
  show: (state: ConversationState) => void,
) {
  let state = emptyConversation;
  /** Only the newest reading of the history counts. */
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
  const takeOver = (history: ConferenceChatHistoryRecord) =>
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

  /** Tells whether nothing else has begun meanwhile. */
  async function readAgain(): Promise<boolean> {
    const reading = ++readings;
    try {
      const history = await readHistory();
      if (reading === readings) takeOver(history);
    } catch (failure) {
      if (reading === readings) change({ error: errorMessage(failure) });
    }
    if (reading !== readings) return false;
    change({ loading: false });
    return true;
  }

  /** An answer that was still coming when the visitor left is not heard any more, but kept once it is complete. */
  async function findAnswer(): Promise<void> {
    for (let look = 0; look < mostLooks; look += 1) {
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

  /** Shows the question at once, and an answer that is still to be filled. */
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

  /** Tells whether there is an answer; fails with what kept the assistant from one. */
  async function ask(text: string, quote?: ConferenceTranscriptQuote): Promise<boolean> {
    const message = text.trim();
    if (!message || answering || !state.acceptingMessages) return false;
    const running = new AbortController();
    answering = running;
    // What was read before the question does not know it.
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
        // It was that of somebody who has signed out in another window since.
        change({ conversationId: '' });
        return send();
      });
      change({ conversationId: conversation_id });
      changeMessage(answer, () => ({
        content: cleanConferenceAnswer(answered.text),
        sources: answered.sources,
        pending: false,
      }));
      await readHistory().then(takeOver, () => {});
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
        // The service may have kept more, or less, than came.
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
    /** A visitor who comes back finds the question that failed, and can ask it again. */
    enter(): void {
      if (!state.unanswered) void reload();
    },
    /** Whatever is under way counts no more. The visitor may come back. */
    leave(): void {
      readings += 1;
      const left = answering;
      answering = undefined;
      left?.abort();
      change({ chatting: false, loading: false });
    },
  };
}
