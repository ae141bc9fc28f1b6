import type { MessageInitShape } from '@bufbuild/protobuf';
import type {
  ChatInputPart as ChatInputPartMessage,
  ChatInputPartSchema,
} from '#schema/vorlane/profile/v1/chat_input_pb.ts';
import type { ExecutionMode } from './executionMode.ts';

/** One part of a message from the user. */
export type ChatInputPart =
  /** With `context_only`, the assistant reads the text, but the thread doesn't show it. */
  | { type: 'text'; text: string; context_only?: boolean }
  | { type: 'image' | 'file'; asset_id: number }
  | { type: 'moment'; moment_id: number };

/** An attachment of a message, as the thread shows it. */
export interface ChatInputReference {
  kind: 'moment' | 'file' | 'image';
  title: string;
  moment_id?: number;
  asset_id?: number;
}

/** A message from the user to the assistant. */
export interface ChatInput {
  /** The text that the thread shows for the message. */
  display_text: string;
  input_references?: ChatInputReference[];
  content: ChatInputPart[];
  execution_mode?: ExecutionMode;
  /** Set when the user has chosen a suggested question. */
  starter_id?: string;
  invoked_skill?: string;
  project_id?: string;
  /** The path and query of the page on which the user sends the message, and a short name of the page. */
  page?: { url: string; view?: string };
}

/** Converts a plain text into a message. An empty text becomes a message without content. */
export function toChatInput(input: ChatInput | string): ChatInput {
  if (typeof input !== 'string') return input;
  const text = input.trim();
  return { display_text: text, content: text ? [{ type: 'text', text }] : [] };
}

export const sameInputReferences = (
  first: ChatInputReference[] = [],
  second: ChatInputReference[] = [],
): boolean =>
  first.length === second.length &&
  first.every((one, index) => {
    const other = second[index]!;
    if (one.kind !== other.kind) return false;
    return one.moment_id && other.moment_id
      ? one.moment_id === other.moment_id
      : one.title === other.title;
  });

type WirePart = MessageInitShape<typeof ChatInputPartSchema>;

function toWire(part: ChatInputPart): WirePart {
  switch (part.type) {
    case 'text':
      return {
        contextOnly: part.context_only,
        part: { case: 'inputText', value: part.text },
      };
    case 'image':
      return { part: { case: 'inputImage', value: { assetId: BigInt(part.asset_id) } } };
    case 'file':
      return { part: { case: 'inputFile', value: { assetId: BigInt(part.asset_id) } } };
    case 'moment':
      return { part: { case: 'momentReference', value: { momentId: BigInt(part.moment_id) } } };
  }
}

export const inputPartsToWire = (parts: readonly ChatInputPart[]): WirePart[] => parts.map(toWire);

function fromWire({ contextOnly, part }: ChatInputPartMessage): ChatInputPart[] {
  if (contextOnly) return [];
  switch (part.case) {
    case 'inputText':
      return [{ type: 'text', text: part.value }];
    case 'inputImage':
      return [{ type: 'image', asset_id: Number(part.value.assetId) }];
    case 'inputFile':
      return [{ type: 'file', asset_id: Number(part.value.assetId) }];
    case 'momentReference':
      return [{ type: 'moment', moment_id: Number(part.value.momentId) }];
    default:
      return [];
  }
}

/** Converts the parts of a stored message, without text that only the assistant should read. */
export const inputPartsFromWire = (parts: readonly ChatInputPartMessage[]): ChatInputPart[] =>
  parts.flatMap(fromWire);
