import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create, fromJson, toJson } from '#schema/runtime.ts';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import {
  type ConferenceChatMessage,
  ConferenceChatMessageRole as Role,
  ConferenceChatMessageSchema,
  type GetConferenceChatHistoryResponse,
  GetConferenceChatHistoryResponseSchema,
} from '#schema/vorlane/conference/v1/chat_pb.ts';
import type { ConferenceSession } from '#schema/vorlane/conference/v1/session_pb.ts';
import type { Store } from '../store.ts';
import { type Answer, quotesDeleted } from './quoteAnswer.ts';

/** The key consists of the id of the user or guest and the id of the session. */
const tableIn = ({ state }: Pick<Store, 'state'>) =>
  state.table<GetConferenceChatHistoryResponse>('conference_chat', {
    toJson: (history) => toJson(GetConferenceChatHistoryResponseSchema, history),
    fromJson: (json) => fromJson(GetConferenceChatHistoryResponseSchema, json, { lenient: true }),
  });

const answerPrefix = 'answer-';
const questionOf = ({ messageId }: ConferenceChatMessage) =>
  messageId.startsWith(answerPrefix) ? messageId.slice(answerPrefix.length) : messageId;

type Message = MessageInitShape<typeof ConferenceChatMessageSchema>;
const messageOf = (said: Message) =>
  create(ConferenceChatMessageSchema, { ...said, createdAt: timestampNow() });

/** Stores the questions of each user and each guest about each session, with their answers. */
export class Conversations {
  readonly #table;
  /** Maps the conversation of a guest who has signed in to the conversation of their account. */
  readonly #movedTo = new Map<string, string>();

  constructor(private readonly store: Store) {
    this.#table = tableIn(store);
  }

  /** Returns a conversation, which may be empty. */
  find(id: string): GetConferenceChatHistoryResponse {
    // An empty conversation isn't stored, so its id is calculated. Each request gets the same id.
    const conversationId = this.store.state.sign('conversation', id);
    return (
      this.#table.get(id) ?? create(GetConferenceChatHistoryResponseSchema, { conversationId })
    );
  }

  /** Moves the messages of a guest to the conversation of their account. Called after the guest has signed in. */
  move(guest: string, account: string) {
    const asked = this.#table.get(guest);
    if (!asked) return;
    const own = this.#table.get(account);
    const messages = [...(own?.messages ?? []), ...asked.messages];
    this.#table.put(account, { ...(own ?? asked), messages });
    this.#table.delete(guest);
    this.#movedTo.set(guest, account);
  }

  /** Stores a question, unless it is already stored. */
  addQuestion(id: string, key: string, question: Pick<Message, 'content' | 'transcript'>) {
    const conversation = this.find(id);
    if (conversation.messages.some(({ messageId }) => messageId === key)) return;
    const message = messageOf({ messageId: key, role: Role.USER, ...question });
    this.#table.put(id, { ...conversation, messages: [...conversation.messages, message] });
  }

  /** Returns the stored answer to a question. */
  findAnswer(id: string, key: string): Answer | undefined {
    const { messages } = this.find(id);
    const answer = messages.find(({ messageId }) => messageId === `${answerPrefix}${key}`);
    return answer && { text: answer.content, sources: answer.sources };
  }

  /** Stores an answer below its question, unless the question was deleted. */
  addAnswer(id: string, key: string, { text: content, sources }: Answer) {
    // A guest may have signed in since asking.
    for (const conversationId of [id, this.#movedTo.get(id) ?? '']) {
      const conversation = this.#table.get(conversationId);
      const question = conversation?.messages.findIndex(({ messageId }) => messageId === key) ?? -1;
      if (!conversation || question < 0) continue;
      const messageId = `${answerPrefix}${key}`;
      const answer = messageOf({ messageId, role: Role.ASSISTANT, content, sources });
      const messages = conversation.messages.toSpliced(question + 1, 0, answer);
      this.#table.put(conversationId, { ...conversation, messages });
    }
  }
}

/** Deletes all conversations about a session, because they quote what was said in it. */
export const forgetConversations = (store: Store, { sessionId }: ConferenceSession) =>
  tableIn(store).deleteWhere((_, id) => id.endsWith(` ${sessionId}`));

export const forgetConversationsOf = (store: Pick<Store, 'state'>, uid: number) =>
  tableIn(store).deleteUnder(`${uid} `);

/**
 * Deletes the messages that quote deleted lines of these broadcasts. A question and its answer are always deleted
 * together.
 */
export function forgetQuotesOf(
  store: Store,
  broadcasts: Pick<ConferenceBroadcast, 'broadcastId'>[],
) {
  if (broadcasts.length === 0) return;
  const table = tableIn(store);
  const checks = broadcasts.map((broadcast) => quotesDeleted(store, broadcast));
  for (const [id, conversation] of table.entries()) {
    const { messages } = conversation;
    const quoting = messages
      .filter((message) => checks.some((isQuoting) => isQuoting(message)))
      .map(questionOf);
    if (quoting.length === 0) continue;
    const others = messages.filter((message) => !quoting.includes(questionOf(message)));
    table.put(id, { ...conversation, messages: others });
  }
}
