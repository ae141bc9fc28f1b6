import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page, userEvent } from 'vitest/browser';
import { Form, type ServerFieldError } from './Form.tsx';
import { openOnArrowKey } from './openOnArrowKey.ts';
import { PasswordField } from './PasswordField.tsx';
import { SegmentedTabs } from './SegmentedTabs.tsx';
import { TextField } from './TextField.tsx';

const tabs = [
  { value: 'a', label: 'A' },
  { value: 'b', label: 'B', disabled: true },
  { value: 'c', label: 'C' },
];

function Choice({ start, disabled }: { start: string; disabled?: boolean }) {
  const [value, setValue] = useState(start);
  return <SegmentedTabs label="Row" {...{ tabs, value, disabled }} onChange={setValue} />;
}

test.each([
  { start: 'a', keys: '{ArrowRight}', lands: 'C' },
  { start: 'a', keys: '{ArrowDown}{ArrowDown}', lands: 'A' },
  { start: 'a', keys: '{ArrowLeft}', lands: 'C' },
  { start: 'c', keys: '{ArrowUp}', lands: 'A' },
  { start: 'a', keys: '{End}', lands: 'C' },
  { start: 'c', keys: '{Home}', lands: 'A' },
  { start: 'c', keys: 'x', lands: 'C' },
  { start: '', keys: '{Enter}', lands: 'A' },
])('from tab $start, the keys $keys select tab $lands', async ({ start, keys, lands }) => {
  renderElement(<Choice start={start} />);
  await userEvent.tab();
  await userEvent.keyboard(keys);
  const selected = page.getByRole('tab', { name: lands });
  await expect.element(selected).toHaveAttribute('aria-selected', 'true');
  await expect.element(selected).toHaveFocus();
});

test('arrow keys open a list, and choose nothing before Enter is pressed', async () => {
  const choose = vi.fn();
  renderElement(
    <select onKeyDown={openOnArrowKey} onChange={({ target }) => choose(target.value)}>
      <option>A</option>
      <option>B</option>
      <option>C</option>
    </select>,
  );
  await userEvent.tab();
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}');
  expect(choose).not.toHaveBeenCalled();
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => choose.mock.calls).toEqual([['C']]);
});

test('adds the error message to the description that a field already has', async () => {
  const field = (error?: string) => (
    <TextField id="email" label="Email" aria-describedby="hint" error={error} />
  );
  renderElement(field('Incomplete'));
  const input = page.getByLabelText('Email');
  await expect.element(input).toHaveAttribute('aria-describedby', 'hint email-error');
  await expect.element(input).toHaveAttribute('aria-invalid', 'true');
  renderElement(field());
  await expect.element(input).toHaveAttribute('aria-describedby', 'hint');
  await expect.element(input).not.toHaveAttribute('aria-invalid');
});

test('shows and hides a password', async () => {
  renderElement(<PasswordField aria-label="Secret" />);
  const input = page.getByLabelText('Secret');
  for (const type of ['text', 'password']) {
    await page.getByRole('button').click();
    await expect.element(input).toHaveAttribute('type', type);
  }
});

test('shows an error at its field until the value is valid, and submits only valid values', async () => {
  const send = vi.fn();
  const form = (refused?: ServerFieldError) => (
    <Form refused={refused} onSubmit={send}>
      <TextField label="Name" name="name" required minLength={2} />
      <TextField label="Code" name="code" required />
      <button>Send</button>
    </Form>
  );
  renderElement(form());
  const [name, code] = [page.getByLabelText('Name'), page.getByLabelText('Code')];
  await page.getByRole('button').click();
  await expect.element(name).toHaveAccessibleDescription('Please fill this in');
  await expect.element(code).toHaveAccessibleDescription('Please fill this in');
  await expect.element(name).toHaveFocus();

  await userEvent.keyboard('A');
  await expect.element(name).toHaveAccessibleDescription('Use 2 characters or more');
  await userEvent.keyboard('da{Tab}123{Enter}');
  await expect.element(name).not.toHaveAttribute('aria-invalid');
  expect(send).toHaveBeenCalledOnce();

  await name.click();
  renderElement(form({ name: 'code', reason: 'Expired' }));
  await expect.element(code).toHaveAccessibleDescription('Expired');
  await expect.element(code).toHaveFocus();
  await userEvent.keyboard('4');
  await expect.element(code).not.toHaveAttribute('aria-invalid');
});

test('keeps a text that is too long, and submits the text only after the user has shortened it', async () => {
  const send = vi.fn();
  renderElement(
    <Form onSubmit={send}>
      <TextField label="Note" data-limit={3} />
    </Form>,
  );
  const note = page.getByLabelText('Note');
  await note.fill('abcde');
  await expect.element(note).toHaveAccessibleDescription('Too long: 5 of 3 characters');
  await userEvent.keyboard('{Enter}');
  expect(send).not.toHaveBeenCalled();
  await userEvent.keyboard('{Backspace}{Backspace}{Enter}');
  await expect.element(note).toHaveValue('abc');
  expect(send).toHaveBeenCalledOnce();
});
