import { t } from '#i18n/texts.ts';
import type { ChatInput, ChatInputPart, ChatInputReference } from '../input.ts';
import { meetingOfFile } from '../meeting/meetingFiles.ts';
import { filled } from '../merging.ts';
import type { ProfileChatMessage } from './message.ts';
import type { ChatMessageView, ChatThread, Turn } from './thread.ts';

/** Matches a line that describes an attachment, such as "[图片: photo.png]". */
const marker =
  /^\[(?:(?<moment>记录): (?<name>.+)|文件: (?<document>.+) \(document_id: [^\s()]+\)|(?<kind>文件|图片): (?<title>.+))\]$/;

function readMarker(line: string): ChatInputReference | undefined {
  const found = marker.exec(line)?.groups;
  if (!found) return undefined;
  if (found.moment) return { kind: 'moment', title: found.name! };
  const kind = found.kind === '图片' ? 'image' : 'file';
  return { kind, title: found.document ?? found.title! };
}

/**
 * Returns a line that names a document. The line is added to the text of a message, because a message has no field for
 * documents.
 */
export const formatFileReferenceMarker = ({ title, id }: { title: string; id: string }): string =>
  `[文件: ${title.replaceAll(/\s+/g, ' ').trim()} (document_id: ${id})]`;

/** Splits a stored message into its text and its attachments, which are listed in the last lines. */
export function parseInputReferenceMarkers(content: string) {
  const lines = content.split('\n');
  const inputReferences: ChatInputReference[] = [];
  for (;;) {
    const reference = readMarker(lines.at(-1) ?? '');
    if (!reference) break;
    inputReferences.unshift(reference);
    lines.pop();
  }
  const text = inputReferences.length > 0 ? lines.join('\n').trimEnd() : content;
  return { text, inputReferences };
}

const textOf = (parts: ChatInputPart[]): string =>
  parts.flatMap((part) => (part.type === 'text' ? [part.text] : [])).join('\n');

/** Converts a stored message back into the question that the user sent. */
export function chatInputOf(message: ProfileChatMessage): ChatInput {
  const { text, inputReferences } = parseInputReferenceMarkers(message.content);
  const content = message.input_content;
  if (content.length === 0) {
    return {
      display_text: text,
      input_references: inputReferences,
      content: [{ type: 'text', text }],
    };
  }
  const attached = content.filter((part) => part.type !== 'text');
  // Documents are named in the text of the question, not in its other parts.
  const typed = parseInputReferenceMarkers(textOf(content));
  return {
    display_text: typed.text,
    content,
    input_references: [
      ...attached.map((part, index): ChatInputReference => {
        const title = inputReferences[index]?.title;
        if (part.type === 'moment')
          return {
            kind: part.type,
            title: title ?? `${part.moment_id}`,
            moment_id: part.moment_id,
          };
        const { type: kind, asset_id } = part;
        return meetingOfFile(asset_id) ?? { kind, title: title ?? `${asset_id}`, asset_id };
      }),
      ...typed.inputReferences,
    ],
  };
}

function toView(message: ProfileChatMessage): ChatMessageView {
  const { message_id: id, role, status, created_at } = message;
  const input = role === 'user' ? chatInputOf(message) : undefined;
  return {
    id,
    role,
    text: input ? input.display_text : message.content,
    inputReferences: input?.input_references,
    status,
    at: Date.parse(created_at ?? '') || Date.now(),
    references: filled(message.references),
    artifacts: filled(message.artifacts),
    toolCalls: role === 'assistant' ? filled(message.tool_calls) : undefined,
  };
}

/** Converts stored messages for the chat. Leaves out answers that have nothing to show. */
export const storedMessageViews = (messages: ProfileChatMessage[]): ChatMessageView[] =>
  messages
    .filter(
      ({ role, content, status, artifacts, tool_calls }) =>
        role === 'user' ||
        content ||
        status === 'stopped' ||
        status === 'failed' ||
        artifacts.length > 0 ||
        tool_calls.length > 0,
    )
    .map(toView);

function turnOf({ role, status }: ProfileChatMessage, input: ChatInput): Turn | undefined {
  const isIncomplete = role === 'assistant' && (status === 'stopped' || status === 'failed');
  return isIncomplete ? { state: status, input } : undefined;
}

/** Returns the last turn of a reopened thread if the user can continue or retry it. */
export function recoverTurnState(
  messages: ProfileChatMessage[],
): Pick<ChatThread, 'turn' | 'failure'> {
  const last = messages.at(-1);
  const question = messages.slice(0, -1).findLast(({ role }) => role === 'user');
  const input = question && chatInputOf(question);
  const isFailed = last?.role === 'assistant' && last.status === 'failed';
  return {
    turn: input && turnOf(last!, input),
    failure: isFailed ? { message: t('common.operationFailed'), remedy: 'retry' } : undefined,
  };
}
