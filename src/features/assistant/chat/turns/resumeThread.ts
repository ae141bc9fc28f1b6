import { placeOf } from '../drafts/storedTexts.ts';
import type { Threads } from '../threads/threads.ts';
import type { turnActions } from './turnActions.ts';
import { forgetTurn, turnUnderWay } from './turnsUnderWay.ts';

/** Returns a function that continues the last turn of a loaded thread if a reload of the page has interrupted it. */
export function threadResumer(
  { find, changeDraft, restoreText }: Threads,
  { send }: Pick<ReturnType<typeof turnActions>, 'send'>,
) {
  return function resumeThread(key: string): void {
    const thread = find(key)!;
    const turn = turnUnderWay(placeOf(thread));
    const question = thread.messages.findLast(({ role }) => role === 'user');
    // If the service hasn't received the question, the user finds its text in the text field.
    if (!turn || question?.text !== turn.input.display_text.trim()) return;
    restoreText(key);
    changeDraft(key, ({ text }) => {
      // The next question may begin with the same words, so compare whole paragraphs.
      const isRestored = `${text}\n\n`.startsWith(`${question.text}\n\n`);
      return { text: isRestored ? text.slice(question.text.length).trimStart() : text };
    });
    if (question !== thread.messages.at(-1)) return forgetTurn(turn.idempotencyKey);
    void send(key, turn.input, turn.idempotencyKey, thread.messages);
  };
}
