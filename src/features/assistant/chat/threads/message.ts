/*
 * Converts a protobuf reply with messages of a thread into the plain objects that the chat code
 * uses. The reply mapper converts the session if there is one, passes each message through
 * mapMessage, and combines the list with the page info into a cursor page. Nested parts such as
 * references, artifacts and tool calls go through the mappers of their own modules.
 */
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type GetProfileChatSessionMessagesResponse,
  type ProfileChatMessage as ProfileChatMessageMessage,
  ProfileChatMessageRole,
  ProfileChatMessageStatus,
} from '#schema/vorlane/profile/v1/chat_history_pb.ts';
import { type CursorPage, toCursorPage } from '#transport/calls/pages.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import { type ChatInputPart, inputPartsFromWire } from '../input.ts';
import {
  mapChatArtifact,
  mapProfileChatReference,
  mapProfileChatToolCall,
  type ProfileChatArtifact,
  type ProfileChatReference,
  type ProfileChatToolCall,
} from '../records.ts';
import { mapChatSession, type ProfileChatSession } from './session.ts';

/** A message of a thread, as the service stores it. */
export interface ProfileChatMessage {
  message_id: string;
  role: 'user' | 'assistant';
  content: string;
  /** The parts of a message from the user: text, files and moments. */
  input_content: ChatInputPart[];
  /** How an answer of the assistant ended. */
  status?: WordOf<typeof ProfileChatMessageStatus>;
  references: ProfileChatReference[];
  artifacts: ProfileChatArtifact[];
  tool_calls: ProfileChatToolCall[];
  created_at?: string;
}

/**
 * The session is optional, so code that reads several pages has to keep the first one it gets.
 */
export interface ChatMessagesPage extends CursorPage<ProfileChatMessage> {
  session?: ProfileChatSession;
}

/**
 * Any role other than USER becomes 'assistant', including an unspecified one.
 */
const mapMessage = (message: ProfileChatMessageMessage): ProfileChatMessage => ({
  message_id: message.messageId,
  role: message.role === ProfileChatMessageRole.USER ? 'user' : 'assistant',
  content: message.content,
  input_content: inputPartsFromWire(message.inputContent),
  status: enumWord(ProfileChatMessageStatus, message.status),
  references: message.references.map(mapProfileChatReference),
  artifacts: message.artifacts.map(mapChatArtifact),
  tool_calls: message.toolCalls.map(mapProfileChatToolCall),
  created_at: timestampToIso(message.createdAt),
});

/**
 * Spreading the cursor page keeps its paging fields next to the session, for requesting the next
 * page.
 */
export const mapChatSessionMessages = ({
  session,
  messages,
  pageInfo,
}: GetProfileChatSessionMessagesResponse): ChatMessagesPage => ({
  session: session && mapChatSession(session),
  ...toCursorPage(messages.map(mapMessage), pageInfo),
});
