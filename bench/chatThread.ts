import type { Browser } from '@playwright/test';
import { seedChatThread } from './seedChatThread.ts';
import { compareLengths } from './lengths.ts';

const message = '[data-profile-chat-message-id]';
const short = { title: 'A few questions', length: 20 };

/** Measures whether a thread with the messages of a year opens and scrolls like a short one. */
export const measureThread = (browser: Browser) =>
  compareLengths(browser, {
    short,
    long: { title: 'A year of questions', length: 2000 },
    plain: short,
    seed: seedChatThread,
    list: '/chat',
    entry: (page, title) => page.getByRole('link', { name: title }),
    read: (page) => page.locator(message).first().waitFor(),
    row: message,
    opening: 'Main-thread time to open a thread of 2,000 messages, against 20',
    scrolling: 'Missed frames while it scrolls, 4 times slower, against 20 messages',
  });
