/*
 * Renders a list of buttons again and again with fewer names and checks where the focus goes after
 * each removal. The names are the keys, so React removes the row of the missing name and keeps the
 * other elements.
 */
import { useRef } from 'react';
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page } from 'vitest/browser';
import { useFocusBesideRemoved } from './useFocusBesideRemoved.ts';

function Names({ names }: { names: string[] }) {
  const list = useRef<HTMLUListElement>(null);
  useFocusBesideRemoved(list);
  return (
    <ul ref={list}>
      {names.map((name) => (
        <li key={name}>
          <button>{name}</button>
        </li>
      ))}
    </ul>
  );
}

test('moves the focus from a removed row to the row beside it, and to the list after the last row is removed', async () => {
  const show = (...names: string[]) => renderElement(<Names names={names} />);
  const button = (name: string) => page.getByRole('button', { name });

  show('Ana', 'Ben', 'Cleo');
  button('Ben').element().focus();
  show('Ana', 'Cleo');
  // Both remaining rows were beside the removed one, and the next row wins over the previous one.
  await expect.element(button('Cleo')).toHaveFocus();
  show('Ana');
  await expect.element(button('Ana')).toHaveFocus();
  show();
  await expect.element(page.getByRole('list')).toHaveFocus();
});
