/*
 * Turns answers and whole threads into styled HTML pages, in which questions stay plain paragraphs
 * and answers are rendered from Markdown.
 */
import { element, headingStyles, page } from '#features/summary/export/clipboardText.ts';
import { markdownHtml } from '#features/summary/export/markdownHtml.ts';
import { chatMessageDisplayText } from '../../references/displayText.ts';
import { useChatStore } from '../chatStore.ts';
import type { ChatMessageView } from '../threads/thread.ts';
import { threadTitle } from '../threads/threadLists.ts';

/**
 * `pre-wrap` keeps the line breaks of a question, which doesn't go through the Markdown renderer.
 */
const questionStyle = 'margin:24px 0 8px;font-weight:700;line-height:1.5;white-space:pre-wrap';

/** Returns an answer as HTML for the clipboard. */
export const answerHtml = (answer: string): string => page([markdownHtml(answer)]);

const messageHtml = (message: ChatMessageView): string =>
  message.role === 'user'
    ? element('p', questionStyle, message.text)
    : markdownHtml(chatMessageDisplayText(message));

/** Returns a whole thread as HTML for printing. */
export function threadHtml(threadKey: string): string {
  // The key must belong to a thread in the store. The `!` checks nothing at runtime, so an unknown
  // key ends in an exception.
  const thread = useChatStore.getState().threads.find(({ key }) => key === threadKey)!;
  const title = element('h1', headingStyles[0]!, threadTitle(thread));
  return page([title, ...thread.messages.map(messageHtml)]);
}
