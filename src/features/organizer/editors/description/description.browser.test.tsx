/*
 * Drives `DescriptionMarkdownEditor` in a real browser by clicking, typing and uploading, and
 * checks both the page and the Markdown that the editor reports. `Editor` plays the parent: it
 * keeps the value as state and copies each change to `written`, which the tests read or poll. Only
 * `service` is reset before each test. `written` keeps its last text, so an assertion on it needs
 * a change made in the same test.
 */
import { service } from '#base/testing/service.ts';
import { useState } from 'react';
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { createCanvas, encodeCanvas } from '#ui/image/pictures.ts';
import '#ui/styles/styles.css';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { DescriptionMarkdownEditor } from './DescriptionMarkdownEditor.tsx';

let written = '';

/**
 * Without `setValue`, the editor would keep getting the first text while `written` moved on, and a
 * second edit would start from the wrong value.
 */
function Editor({ first }: { first: string }) {
  const [value, setValue] = useState(first);
  function change(next: string): void {
    written = next;
    setValue(next);
  }
  return <DescriptionMarkdownEditor value={value} onChange={change} />;
}

const open = (first: string) =>
  renderElement(
    <ToastProvider>
      <Editor first={first} />
    </ToastProvider>,
  );
const button = (name: string) => page.getByRole('button', { name });
/**
 * Matches only the start of the name. The tests use it both for the body beside the form and for
 * the whole source.
 */
const text = () => page.getByRole('textbox', { name: /^Description \(Markdown\)/ });

const guests = `---
vorlane:
  version: 1
  participants:
    - name: Ada
    - name: Grace
---
Welcome.`;

beforeEach(() => service.reset());

test('adds an uploaded photo to its guest, even if the guest was moved and the source was edited during the upload', async () => {
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  // The upload stays unanswered until `service.release()`, so the move and the typing happen while
  // it is pending.
  await service.script('POST *uploads:initiate', { held: true });
  open(guests);
  await button('Ada').click();
  const drawn = await encodeCanvas(createCanvas(8, 8), 'image/png');
  const photo = new File([drawn!], 'ada.png', { type: 'image/png' });
  await userEvent.upload(document.querySelector('input[type=file]')!, photo);
  await button('Move down').first().click();
  await button('Edit the source').click();
  await userEvent.type(text(), ' Come in.');
  await service.release();
  // Ada has moved from the first to the second place, so an address stored by the old position
  // would end up with Grace.
  await expect.poll(() => written).toMatch(/name: Grace\n    - name: Ada\n      avatar_url: /);
});

test('keeps only one guest open, also after a move, and opens a new guest', async () => {
  open(guests);
  const openCards = () =>
    [...document.querySelectorAll('li > div > [aria-expanded=true]')].map(
      (card) => card.querySelector('b')!.textContent,
    );
  await button('Ada').click();
  await button('Move down').first().click();
  await expect.poll(() => written).toMatch(/Grace[^]*Ada/);
  expect(openCards()).toEqual(['Ada']);
  await button('Add guest').click();
  // Comparing the whole list also proves that Ada's card has closed.
  await expect.poll(openCards).toEqual(['No name yet']);
  await button('Remove guest').last().click();
  await expect.poll(openCards).toEqual([]);
});

test('closes the card of a guest whom another organizer removes', async () => {
  const show = (value: string) =>
    renderElement(
      <ToastProvider>
        <DescriptionMarkdownEditor value={value} onChange={() => {}} />
      </ToastProvider>,
    );
  show(guests);
  await button('Grace').click();
  // Ada moves into no new state here: being open belongs to the removed guest, not to a place in
  // the list.
  show(guests.replace('    - name: Grace\n', ''));
  await expect.element(button('Grace')).not.toBeInTheDocument();
  await expect.element(button('Ada')).toHaveAttribute('aria-expanded', 'false');
});

test('shows the guests of a whole description that is pasted into the text', async () => {
  open('');
  await text().fill(guests);
  await button('Grace').click();
  await expect.element(button('Grace')).toHaveAttribute('aria-expanded', 'true');
  await expect.element(button('Ada')).toHaveAttribute('aria-expanded', 'false');
});

test("keeps all typed text, even if its guests can't be shown as a form any more", async () => {
  open('');
  await userEvent.type(text(), '---');
  await expect.element(button('Edit the source')).toBeEnabled();
  // The typed `---` must stay in the body, so another `---` line has to come before it.
  expect(written.endsWith('---\n---')).toBe(true);

  await button('Edit the source').click();
  await userEvent.fill(text(), guests.replace('version: 1', 'version: 2'));
  await expect.element(button('Edit as a form')).toBeDisabled();
  await expect.element(text()).toHaveValue(written);
  await userEvent.fill(text(), guests);
  await button('Edit as a form').click();
  await expect.element(text()).toHaveValue('Welcome.');
});

test('formats the selection with buttons and keyboard shortcuts, and undoes one step at a time', async () => {
  // The field counts 10 characters here, but the value has 11 because of `\r\n`. Cutting the value
  // at 10 would lose the last "s".
  open('High\r\nTides');
  await text().click();
  await userEvent.keyboard('{ControlOrMeta>}ab{/ControlOrMeta}');
  expect(written).toBe('**High\nTides**');
  // After bold, the selection runs from 2 to 12, inside the asterisks. A list starts at the
  // beginning of the line, so the first `**` comes after the dash and the last `**` stays
  // untouched.
  await button('List').click();
  expect(written).toBe('- **High\n- Tides**');
  await userEvent.keyboard('{ControlOrMeta>}z{/ControlOrMeta}');
  expect(written).toBe('**High\nTides**');
  await userEvent.keyboard('{ControlOrMeta>}z{/ControlOrMeta}');
  expect(written).toBe('High\nTides');
});
