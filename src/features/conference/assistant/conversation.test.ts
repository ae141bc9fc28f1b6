/*
 * Runs `conferenceConversation` against a fake service in memory and checks the state that it
 * shows. `open` connects the two and records the questions sent, while a test controls the
 * response by replacing `service.answer`. Tests call `reload` before they ask, because questions
 * are turned down until the history has loaded.
 */
import { expect, test } from 'vitest';
import { ConferenceChatError } from './client/chatError.ts';
import type { ConferenceChatAnswerRecord, ConferenceChatMessageRecord } from './client/records.ts';
import { type ConversationState, conferenceConversation } from './conversation.ts';

/**
 * Stored messages have ids with `kept-`, while the conversation gives its own temporary messages
 * ids with `local-`. This lets a test tell them apart.
 */
const said = (role: 'user' | 'assistant', content: string): ConferenceChatMessageRecord => ({
  message_id: `kept-${content}`,
  role,
  content,
  sources: [],
});
const quote = {
  kind: 'transcript',
  broadcast_id: 7,
  segment_id: 's1',
  event_sequence: 3n,
  start_ms: 0,
  duration_ms: 0,
  speaker: 'Ada',
  excerpt: 'Looms',
} as const;

/** Opens a conversation with a fake service that stores questions and answers. Tests replace `service.answer`. */
function open() {
  const kept: ConferenceChatMessageRecord[] = [];
  const asked: { key?: string; id?: string; message: string; transcript?: object }[] = [];
  // Stays undefined until the first change, so `contents` and `state` work only after a call such
  // as `reload`.
  let state: ConversationState | undefined;
  const service = {
    answer: async (_tell: (text: string) => void, _signal: AbortSignal): Promise<string> => 'Yes',
    accepting: true,
    away: false,
  };
  const conversation = conferenceConversation(
    { slug: 'looms', sessionId: 1 },
    {
      async getConferenceChatHistory() {
        if (service.away) throw new Error('Away');
        return {
          conversation_id: 'c1',
          accepting_messages: service.accepting,
          messages: [...kept],
          next_page_token: '',
          has_more: false,
        };
      },
      async streamConferenceChat(
        { conversation_id: id, message, transcript },
        onDelta,
        signal,
        key,
      ) {
        // Recorded before the answer, so failed and stopped questions are listed too.
        asked.push({ key, id, message, transcript });
        // If this throws, the next line is skipped and the service stores neither the question nor
        // an answer.
        const text = await service.answer(onDelta, signal!);
        kept.push(said('user', message), said('assistant', text));
        // The cast is needed because `context_sequence` is left out.
        return {
          conversation_id: 'c1',
          text,
          sources: [],
        } as unknown as ConferenceChatAnswerRecord;
      },
    },
    (next) => (state = next),
  );
  const contents = () => state!.messages.map(({ content }) => content);
  return { conversation, service, asked, contents, state: () => state! };
}

test('shows a question at once, then its answer word by word, and then the stored messages', async () => {
  const { conversation, service, contents, state } = open();
  // `acceptingMessages` is still undefined here, so nothing is sent.
  expect(await conversation.ask('Too early')).toBe(false);
  await conversation.reload();
  // Both are replaced as soon as `service.answer` runs. `ask` gets that far before its first wait,
  // so they are ready when it returns its promise.
  let tell = (_text: string) => {};
  let end = (_text: string) => {};
  service.answer = (onDelta) => {
    tell = onDelta;
    return new Promise((resolve) => (end = resolve));
  };
  const asking = conversation.ask(' Why? ');
  // Checked without waiting: the trimmed question and an empty answer appear while `ask` is still
  // running.
  expect(contents()).toEqual(['Why?', '']);
  tell('Be');
  tell('cause');
  expect(contents()).toEqual(['Why?', 'Because']);
  // Only one answer can run at a time.
  expect(await conversation.ask('And?')).toBe(false);
  end('Because.');
  expect(await asking).toBe(true);
  expect(state()).toMatchObject({ chatting: false, conversationId: 'c1' });
  // After the answer, `ask` reads the history, which replaces both temporary messages.
  expect(state().messages.map(({ message_id }) => message_id)).toEqual([
    'kept-Why?',
    'kept-Because.',
  ]);
});

test('can repeat a failed question until the conversation is closed', async () => {
  const { conversation, service, asked, contents, state } = open();
  await conversation.reload();
  const fail = (code: string) => async () => {
    throw new ConferenceChatError('Sorry', { code });
  };
  service.answer = fail('');
  await expect(conversation.ask('Why?', quote)).rejects.toThrow('Sorry');
  // The empty answer is removed, and the question stays, marked as failed.
  expect(state()).toMatchObject({ error: 'Sorry', messages: [{ content: 'Why?', failed: true }] });

  service.away = true;
  await conversation.reload();
  // A failed load changes the error but leaves the messages alone, so the question can still be
  // repeated.
  expect(state()).toMatchObject({ error: 'Away', messages: [{ content: 'Why?', failed: true }] });

  // The service reports that the quoted line has been corrected, so the next retry must not quote it.
  service.answer = fail('CONFERENCE_CHAT_TRANSCRIPT_STALE');
  await expect(conversation.askAgain()).rejects.toThrow();
  service.answer = fail('CONFERENCE_CHAT_CLOSED');
  await expect(conversation.askAgain()).rejects.toThrow();
  // The first retry still has the quote. Its refusal as stale removes the quote, so the second
  // retry is sent without one.
  expect(asked.map(({ transcript }) => transcript)).toEqual([quote, quote, undefined]);
  // Each retry by the visitor is a new question with its own key, unlike a reconnect within
  // `streamConferenceChat`.
  expect(new Set(asked.map(({ key }) => key)).size).toBe(3);

  // The closed conversation turns `acceptingMessages` off, so the question is no longer sent
  // although it is still remembered.
  expect(await conversation.askAgain()).toBe(false);
  // Each retry drops the failed message before it adds the question again, so three attempts leave
  // one message.
  expect(contents()).toEqual(['Why?']);
});

test('begins a new conversation if the service no longer knows the current one', async () => {
  const { conversation, service, asked } = open();
  await conversation.reload();
  service.answer = async () => {
    // The last entry is the current request, because the fake records a question before it
    // answers.
    if (asked.at(-1)!.id)
      throw new ConferenceChatError('Gone', { code: 'CONFERENCE_CHAT_NOT_FOUND' });
    return 'Yes';
  };
  expect(await conversation.ask('Why?')).toBe(true);
  // Both requests come from a single `ask`, which clears the id after the first refusal and sends
  // the question again.
  expect(asked.map(({ id }) => id)).toEqual(['c1', undefined]);
});

/**
 * Never gives an answer, and rejects once the signal is aborted by `leave` or `cancel`.
 */
const untilStopped = (_: unknown, signal: AbortSignal) =>
  new Promise<string>((_resolve, reject) =>
    signal.addEventListener('abort', () => reject(signal.reason)),
  );

test('accepts questions again after the visitor left during an answer', async () => {
  const { conversation, service, state } = open();
  await conversation.reload();
  service.answer = untilStopped;
  const asking = conversation.ask('Why?');
  // `leave` clears the running answer before it aborts, so `ask` returns false without loading the
  // history itself.
  conversation.leave();
  expect(await asking).toBe(false);
  await conversation.reload();
  expect(state()).toMatchObject({ chatting: false });
});

test('keeps a failed question for a retry while the visitor is away', async () => {
  const { conversation, service, contents, state } = open();
  await conversation.reload();
  service.answer = async () => {
    throw new ConferenceChatError('Gone');
  };
  await expect(conversation.ask('Why?')).rejects.toThrow('Gone');
  // Not awaited, so that `leave` interrupts the load. Its late response must not replace the
  // failed question.
  void conversation.reload();
  conversation.leave();
  // Loads nothing, because a question is still unanswered. A load would set `loading` and later
  // remove that question.
  conversation.enter();
  expect(state()).toMatchObject({ loading: false, messages: [{ content: 'Why?', failed: true }] });
  service.answer = async () => 'Yes';
  expect(await conversation.askAgain()).toBe(true);
  expect(contents()).toEqual(['Why?', 'Yes']);
});

test('replaces a stopped answer with the messages that the service has stored', async () => {
  const { conversation, service, contents, state } = open();
  await conversation.reload();
  service.answer = untilStopped;
  const asking = conversation.ask('Why?');
  conversation.cancel();
  expect(await asking).toBe(false);
  // `cancel` makes `ask` start a load without waiting for it, so the test has to poll. The list
  // ends up empty because the fake stored nothing for the stopped question.
  await expect.poll(contents).toEqual([]);
  expect(state()).toMatchObject({ error: '', chatting: false });
});
