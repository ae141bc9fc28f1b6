/*
 * Renders the chat's message list with one question and an answer that grows on command. The
 * variable `length` holds how far the answer has come; `show` cuts the sample text there and
 * writes both messages to the chat store. The functions put on `window` change `length` or
 * complete the message, and resolve after a delay that leaves the page time to render.
 */
import './answer.css';
import '#features/assistant/chat/chat.css';
import { createRoot } from 'react-dom/client';
import { MemoryRouter } from 'react-router';
import { createStore } from 'zustand';
import { ChatMessageList } from '#features/assistant/chat/list/ChatMessageList.tsx';
import { useChatStore } from '#features/assistant/chat/chatStore.ts';
import { type ChatMessageView, runningTurn } from '#features/assistant/chat/threads/thread.ts';
import type { ChatWorkspace } from '#features/assistant/chat/workspace.ts';

/** Contains all kinds of Markdown that the assistant often uses. */
const part = `## What was decided

The **lathe** goes first, because without it the rest is boxes. Everybody agreed to look at the numbers again before the next meeting, and to ask three firms what they would take for a day [1].

- Nadia asks the landlord for the keys
- Tomek books the van, and says when it comes
- Sam packs what is on the shelves

| Who | What | When |
| --- | --- | --- |
| Nadia | keys | Monday |
| Tomek | van | Tuesday |

\`\`\`
van: 90 a day
lathe: 400 kilos
\`\`\`

Four people are enough if they have slept. The street is two kilometres away, so that the van can go three times in one morning, and the last of the boxes is there before noon [2]. What nobody has said yet is where the bicycles go.

`;
const answer = part.repeat(80);
const pieceLength = 50;

const [thread] = useChatStore.getState().threads;
const question: ChatMessageView = { id: 'q', role: 'user', text: 'What now?', at: Date.now() };
const turn = runningTurn({});
let length = 0;

/**
 * The default applies only as a whole: `complete` passes references and no `pending`, so the same
 * call also ends the pending state.
 */
function show(change: Partial<ChatMessageView> = { pending: true }): void {
  const text = answer.slice(0, length);
  const coming = { id: 'a', role: 'assistant', text, at: Date.now(), ...change } as const;
  // Builds new objects on each call, because the store's subscribers notice a change by identity.
  // `setState` merges, so the other fields of the store stay.
  useChatStore.setState({
    threads: [{ ...thread!, turn, messages: [question, coming] }],
  });
}

show();
/**
 * The cast hides from the type check that only these two fields exist. A list that reads another
 * field of the workspace gets `undefined`.
 */
const workspace = {
  place: { kind: 'thread' },
  activity: createStore(() => ({ exporting: {} })),
} as unknown as ChatWorkspace;
createRoot(document.getElementById('root')!).render(
  <MemoryRouter>
    <ChatMessageList workspace={workspace} messageId="" />
  </MemoryRouter>,
);

/** Appends pieces to the answer, 20 per second. */
async function append(pieces: number): Promise<void> {
  for (let piece = 0; piece < pieces; piece += 1) {
    length += pieceLength;
    show();
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
}

/** Sets the length of the answer to `place` characters, and appends some pieces. */
function goTo(place: number): Promise<void> {
  // The 20 pieces add 1,000 characters, so `goTo(4000)` resolves with a length of 5,000.
  length = place;
  return append(20);
}

/** Completes the answer, so that its citations appear. */
async function complete(): Promise<void> {
  const reference = { source: 'vorlane_moment', external_id: '1', content: '' } as const;
  show({ references: [reference, reference] });
  // Keeps the promise open for two seconds, so that a caller's trace still contains the work of
  // showing the citations.
  await new Promise((resolve) => setTimeout(resolve, 2000));
}

Object.assign(window, { append, goTo, complete });
