/*
 * Checks that `copyText` still copies when the clipboard API refuses, and that it leaves neither a
 * text area nor a moved focus behind.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { copyText } from './copyText.ts';

afterEach(() => {
  vi.restoreAllMocks();
  document.body.replaceChildren();
});

test('copies through a selection if the clipboard API fails, and throws if both fail', async () => {
  vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new Error('refused'));
  const copied: string[] = [];
  const command = vi.spyOn(document, 'execCommand').mockImplementation(() => {
    // Read the text during the command, because the text area is gone again when `copyText`
    // returns.
    copied.push((document.activeElement as HTMLTextAreaElement).value);
    // True for the first text and false for the second, so one mock covers both outcomes.
    return copied.length === 1;
  });
  document.body.innerHTML = '<div role="dialog"><button>Copy</button></div>';
  const button = document.querySelector('button')!;
  button.focus();

  await copyText('a quote');
  await expect(copyText('another')).rejects.toThrow('clipboard unavailable');

  expect(command).toHaveBeenCalledTimes(2);
  expect(copied).toEqual(['a quote', 'another']);
  expect(document.querySelector('textarea')).toBeNull();
  expect(document.activeElement).toBe(button);
});
