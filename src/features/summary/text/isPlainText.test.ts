/*
 * Checks that a time like "9:30" counts as plain, while addresses, strikethrough, tables and
 * numbered lists don't.
 */
import { expect, test } from 'vitest';
import { isPlainParagraph } from './isPlainText.ts';

test.each([
  ['We meet at 9:30, as always.', true],
  ['The plan is at www.example.com', false],
  ['Write to agnes@example.com', false],
  ['~~Tuesday~~ Wednesday', false],
  ['| day | hour |\n| --- | --- |', false],
  ['1. Tuesday', false],
])('checks for Markdown in "%s"', (text, isPlain) => expect(isPlainParagraph(text)).toBe(isPlain));
