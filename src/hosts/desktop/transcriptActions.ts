/*
 * Checks untyped messages from the floating transcript and rebuilds them from their known fields,
 * so that extra fields are dropped and anything unknown becomes undefined.
 */
import { isRecord } from '#base/isRecord.ts';

/**
 * The union type below is derived from this list, so a new entry extends both the type and the
 * parser.
 */
const simpleActions = [
  'done',
  'pause-toggle',
  'mode-transcript',
  'mode-summary',
  'collapse',
  'expand',
  'dismiss',
] as const;

/** An action of the user in the floating transcript. */
export type TranscriptWindowAction =
  | (typeof simpleActions)[number]
  | { type: 'transcript-language'; language: string };

export type TranscriptWindowMessage =
  | { type: 'transcript-ready' }
  | { type: 'transcript-action'; action: TranscriptWindowAction };

function parseAction(action: unknown): TranscriptWindowAction | undefined {
  if (isRecord(action) && action.type === 'transcript-language') {
    const { type, language } = action;
    return typeof language === 'string' ? { type, language } : undefined;
  }
  // Strict comparison needs no type check first: an object or number matches no entry.
  return simpleActions.find((simple) => simple === action);
}

/** Parses a message from the floating transcript to the main window. */
export function parseTranscriptWindowMessage(
  message: unknown,
): TranscriptWindowMessage | undefined {
  if (!isRecord(message)) return undefined;
  if (message.type === 'transcript-ready') return { type: message.type };
  const action = message.type === 'transcript-action' ? parseAction(message.action) : undefined;
  return action && { type: 'transcript-action', action };
}
