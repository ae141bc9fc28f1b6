/*
 * Types into the name field as a user would, and checks that a name above the limit stays in the
 * field and is reported as an error.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { DisplayNameField } from './DisplayNameField.tsx';

/**
 * The field shows the value it is given, so this wrapper has to keep the typed text in state.
 */
function Name() {
  const [name, setName] = useState('');
  return (
    <DisplayNameField label="Name" value={name} onChange={({ target }) => setName(target.value)} />
  );
}

test('keeps a name that is too long, and shows an error', async () => {
  renderElement(<Name />);
  const field = page.getByRole('textbox', { name: 'Name' });
  await field.click();
  await userEvent.keyboard('Christopher');
  await expect.element(field).toHaveValue('Christopher');
  await expect.element(field).toHaveAccessibleDescription(/up to 8 characters/);
  // "Christopher" has 11 characters. Removing three leaves exactly 8, which is still allowed.
  await userEvent.keyboard('{Backspace}{Backspace}{Backspace}');
  await expect.element(field).toBeValid();
});

test('shows the error of its form also for a name that is too long, so that screen readers read the error', async () => {
  const error = <span role="alert">Too long</span>;
  // The name is too long here as well, so the form's error competes with the field's own message
  // and must win.
  renderElement(<DisplayNameField label="Name" value="Christopher" readOnly error={error} />);
  await expect.element(page.getByRole('alert')).toBeVisible();
});
