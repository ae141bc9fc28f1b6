/*
 * Builds up one assistant message in a thread while its answer is streaming. The message is added
 * at once as pending, and listeners then merge text, tool calls and artifacts into it, whereas
 * proposals go to the thread itself. The caller finishes with `complete`, `end` or `remove`. These
 * three ignore the abort signal, so a stopped answer can still be closed or taken away.
 */
import { randomUuid } from '#base/random.ts';
import { filled, mergeArtifact, mergeProposal, mergeToolCall } from '../merging.ts';
import type { ChatMessageView } from '../threads/thread.ts';
import type { Threads } from '../threads/threads.ts';
import type { ChatTurnResult, TurnListeners } from './turnEvents.ts';

/**
 * Empty lists count as no content, so an answer that has just begun has none.
 */
export const hasContent = ({ text, toolCalls, artifacts }: ChatMessageView): boolean =>
  Boolean(text || toolCalls?.length || artifacts?.length);

/** Adds an empty answer to a thread, and returns the functions that fill it while the response is streaming. */
export function incomingAnswer({ find, change }: Threads, key: string, signal: AbortSignal) {
  const id = randomUuid();
  const first: ChatMessageView = { id, role: 'assistant', text: '', at: Date.now(), pending: true };
  change(key, ({ messages }) => ({ messages: [...messages, first], updatedAt: Date.now() }));

  // Falls back to the empty first version if the thread or the message has been removed.
  const current = () => find(key)?.messages.find((message) => message.id === id) ?? first;
  // `next` receives the message as it is stored now, so pieces add up: "Hel" and then "lo" give
  // "Hello".
  const update = (next: (message: ChatMessageView) => Partial<ChatMessageView>) =>
    change(key, ({ messages }) => ({
      messages: messages.map((message) =>
        message.id === id ? { ...message, ...next(message) } : message,
      ),
    }));
  const touch = () => change(key, { updatedAt: Date.now() });
  /** Ignores events that arrive after the user has stopped the turn. */
  const unlessStopped =
    <Part>(take: (part: Part) => void) =>
    (part: Part): void => {
      // The signal is checked at each event, because the stop can come at any time after the
      // listeners were created.
      if (!signal.aborted) take(part);
    };

  const listeners = {
    onDelta: unlessStopped((piece: string) =>
      update(({ text }) => ({ text: text + piece, retryAttempt: undefined })),
    ),
    onToolCall: unlessStopped((call) => {
      update(({ toolCalls = [] }) => ({ toolCalls: mergeToolCall(toolCalls, call) }));
      touch();
    }),
    onProposal: unlessStopped((proposal) =>
      change(key, ({ proposals }) => ({
        proposals: mergeProposal(proposals, proposal),
        updatedAt: Date.now(),
      })),
    ),
    onArtifact: unlessStopped((artifact) => {
      update(({ artifacts = [] }) => ({ artifacts: mergeArtifact(artifacts, artifact) }));
      touch();
    }),
  } satisfies TurnListeners;

  return {
    listeners,
    onRetry: unlessStopped((retryAttempt: number) => update(() => ({ retryAttempt }))),
    current,
    /** Replaces the streamed pieces with the complete answer. */
    complete({ answer, references, tool_calls, artifacts }: ChatTurnResult): void {
      // Text and references are replaced, but streamed tool calls stay if the result brings none,
      // and its artifacts are merged into the streamed ones.
      update((message) => ({
        text: answer,
        at: Date.now(),
        pending: false,
        references,
        toolCalls: filled(tool_calls) ?? message.toolCalls,
        artifacts: filled(artifacts.reduce(mergeArtifact, message.artifacts ?? [])),
      }));
      touch();
    },
    /** Ends an incomplete answer and keeps its text. */
    end(status?: ChatMessageView['status']): void {
      update(() => ({ pending: false, status }));
      touch();
    },
    // Proposals that arrived with the answer stay, because the thread holds them outside the
    // message.
    remove: (): void =>
      change(key, ({ messages }) => ({
        messages: messages.filter((message) => message.id !== id),
        updatedAt: Date.now(),
      })),
  };
}
