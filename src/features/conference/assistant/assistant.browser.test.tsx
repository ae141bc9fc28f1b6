/*
 * Runs the assistant in a browser and covers asking, leaving during an answer, retrying, signing
 * out and quoting. The service is reset before each test, and tests steer it by holding back or
 * scripting its replies before they trigger the request. The chat panel is mounted through a small
 * wrapper that owns the quote, except in the test for signing out, which mounts SessionAssistant.
 */
import { service } from '#base/testing/service.ts';
import { useState } from 'react';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import '#ui/styles/styles.css';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import type { ConferenceTranscriptQuote } from '../session/transcriptQuote.ts';
import { resetSession } from '#transport/session/generation.ts';
import { clearTokens } from '#transport/session/tokens.ts';
import { SessionAssistant } from '../session/SessionAssistant.tsx';
import type { LoadedSession } from '../session/useConferenceSession.ts';
import { ConferenceChatPanel } from './ConferenceChatPanel.tsx';
import { useConferenceChat } from './useConferenceChat.ts';

beforeEach(() => service.reset());

/**
 * The start of 61,000 ms is 61 seconds, which the quote shows as 1:01. The test for quoted lines
 * looks for that text.
 */
const line: ConferenceTranscriptQuote = {
  kind: 'transcript',
  broadcast_id: 1,
  segment_id: 'no-such-line',
  event_sequence: 0n,
  start_ms: 61_000,
  duration_ms: 0,
  speaker: 'Agnes',
  excerpt: 'There is no lock.',
};

function Assistant({ quoted }: { quoted?: ConferenceTranscriptQuote }) {
  // Plays the part of the parent that owns the quote. The prop is only the initial value, so a
  // different quote takes a new mount.
  const [quote, setQuote] = useState(quoted);
  const clear = () => setQuote(undefined);
  return (
    <ConferenceChatPanel
      chat={useConferenceChat('sharing-streets', 1, clear)}
      sessionTitle="Forty-two tools"
      speakerNames={new Map()}
      selectedTranscript={quote}
      onClearTranscript={clear}
    />
  );
}

/**
 * The random key makes React mount a new Assistant on each call instead of keeping the state of
 * the last one. Calling this twice in a test thus stands for leaving the chat and coming back.
 */
const open = (quoted?: ConferenceTranscriptQuote) =>
  renderElement(
    <ToastProvider>
      <Assistant key={Math.random()} quoted={quoted} />
    </ToastProvider>,
  );
const messages = () => page.getByRole('article');
const field = page.getByRole('textbox', { name: 'Ask about this session' });
const ask = () => page.getByRole('button', { name: 'Send' }).click();

test('lets a guest ask, leave during the answer, and find question and answer again', async () => {
  // Held until the release below, so that the chat is left and opened again while the answer is
  // unfinished.
  await service.holdProcessing();
  open();
  // An unsent draft, there to show that clicking a suggestion empties the field.
  await field.fill('Who');
  await page.getByRole('button', { name: 'What is this session about?' }).click();
  await expect.element(field).toHaveValue('');
  await expect.element(messages().last()).toHaveTextContent('No');
  open();
  await expect.element(messages()).toHaveTextContent('What is this session about?');
  // Collects the text of the output elements at each change of the page, because an announcement
  // may be gone again by the time an assertion looks for it.
  const announced: string[] = [];
  const changes = new MutationObserver(() => {
    for (const { textContent } of document.querySelectorAll('output')) announced.push(textContent);
  });
  changes.observe(document.body, { subtree: true, childList: true, characterData: true });
  onTestFinished(() => changes.disconnect());
  await service.release();
  await expect.element(messages().last()).toHaveTextContent(/No language model answers/);
  await expect.poll(() => announced.join()).toMatch(/No language model answers/);
});

test('keeps a question that a guest sends before the history has loaded', async () => {
  // Keeps the history loading, so that the first Enter comes too early. The panel ignores it but
  // keeps the text, and the second Enter, once Send is enabled, sends that same text.
  await service.hold('GET /conferences/sharing-streets/sessions/1/chat/history');
  open();
  await field.fill('Who has the map?');
  await userEvent.keyboard('{Enter}');
  await service.release();
  await expect.element(page.getByRole('button', { name: 'Send' })).toBeEnabled();
  await userEvent.keyboard('{Enter}');
  await expect.element(messages().filter({ hasText: 'Who has the map?' })).toBeVisible();
});

test('sends a failed question again after one click on Retry', async () => {
  // Makes the first attempt fail. The failed mark can go away only if the retry gets a better
  // reply.
  await service.script('POST /conferences/sharing-streets/sessions/1/chat:stream', {
    status: 500,
    body: { message: 'Out for lunch' },
  });
  open();
  await field.fill('Who has the key?');
  await ask();
  await expect.element(messages().last()).toHaveAttribute('data-failed');
  await page.getByRole('button', { name: 'Retry' }).first().click();
  await expect.element(messages().last()).not.toHaveAttribute('data-failed');
});

test('clears the chat and the unsent text when the user signs out', async () => {
  const sam = { email: 'sam@example.com', password: 'sample-pass-1' };
  await useAuthStore.getState().signIn(sam);
  // Only what this test needs is filled in. The cast below hides the gaps from the type checker,
  // so a further field that SessionAssistant reads would be undefined here.
  const assistant = { open: true, setOpen() {}, quote: undefined, clearQuote() {} };
  const detail = { session: { title: 'Forty-two tools' } };
  const session = { slug: 'sharing-streets', sessionId: 1, assistant, detail };
  renderElement(
    <ToastProvider>
      <SessionAssistant
        session={{ ...session, speakerNames: new Map() } as unknown as LoadedSession}
      />
    </ToastProvider>,
  );
  await field.fill('Who has my key?');
  await ask();
  const question = messages().filter({ hasText: 'Who has my key?' });
  await expect.element(question.first()).toBeVisible();
  // Asking has emptied the field, so a second text is typed to have an unsent draft at the time of
  // signing out.
  await field.fill('And who');
  // Ends the session through the transport functions directly, without a control on the page.
  clearTokens();
  resetSession();
  await expect.element(field).toHaveValue('');
  await expect.element(messages()).not.toBeInTheDocument();
});

test('prefills a question about a quoted line', async () => {
  open(line);
  await expect.element(field).toHaveValue('Can you explain this?');
  await expect.element(page.getByText('Agnes · 1:01')).toBeVisible();
  await page.getByRole('button', { name: 'Remove the quote' }).click();
  await expect.element(page.getByText('Agnes · 1:01')).not.toBeInTheDocument();
});

test('accepts questions after the history has loaded at the second attempt', async () => {
  await service.script('GET /conferences/sharing-streets/sessions/1/chat/history', { status: 500 });
  open();
  await page.getByRole('button', { name: 'Retry' }).click();
  // Filling is itself the check: it fails if there is no text field, as when the composer shows
  // its read-only note.
  await field.fill('Who has the key?');
});
