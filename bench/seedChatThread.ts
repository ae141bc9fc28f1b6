/*
 * Writes one chat thread straight into a data folder, without a request to the service. The
 * function opens the state, takes the first account, builds alternating questions and answers, and
 * stores them with their session as a single record before it closes the state.
 */
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import {
  GetProfileChatSessionMessagesResponseSchema,
  ProfileChatMessageRole,
  ProfileChatMessageStatus,
} from '#schema/vorlane/profile/v1/chat_history_pb.ts';
import { create } from '#schema/runtime.ts';
import { threadsOf } from '../service/assistant/threads.ts';
import { State } from '../service/core/state.ts';
import { accountsOf } from '../service/signin/accounts.ts';

const answerTo = (message: number) =>
  `Everybody agreed to **look at number ${message}** again:\n\n- before the next meeting\n- with the people who were there`;

/** Adds a thread with the assistant to the sample account. The service must not be running. */
export function seedChatThread(
  folder: string,
  { title, length }: { title: string; length: number },
) {
  const state = new State(folder);
  // The folder must already hold an account: with an empty list, this line throws.
  const { id: uid } = accountsOf(state).all()[0]!;
  // Messages are one minute apart. With a length of 20, message 0 is 20 minutes old and message 19
  // one minute, so `timeOf(length)` is the present.
  const timeOf = (message: number) =>
    timestampFromDate(new Date(Date.now() - (length - message) * 60_000));
  const messages = Array.from({ length }, (_, message) => {
    // Even numbers are questions, so a thread with an odd length ends without an answer.
    const isQuestion = message % 2 === 0;
    return {
      messageId: `${title}-${message}`,
      role: isQuestion ? ProfileChatMessageRole.USER : ProfileChatMessageRole.ASSISTANT,
      status: isQuestion ? undefined : ProfileChatMessageStatus.COMPLETED,
      content: isQuestion ? `And what about number ${message}?` : answerTo(message),
      createdAt: timeOf(message),
    };
  });
  const times = { createdAt: timeOf(0), updatedAt: timeOf(length) };
  const session = { sessionId: title, title, messageCount: length, ...times };
  const thread = create(GetProfileChatSessionMessagesResponseSchema, { session, messages });
  threadsOf(state).put(uid, title, thread);
  state.close();
}
