/*
 * Tests where the focus goes when a popup closes and when the chat composer asks for it. Each test
 * builds a small page, focuses an element and then compares `document.activeElement` or the
 * returned target with the expected element. The popup test renders through React, because the
 * hook has to read the focus before `autoFocus` moves it.
 */
import { act, useEffect } from 'react';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { focusComposer } from './focusComposer.ts';
import { focusReturnTarget, useFocusReturn } from './focusReturn.ts';

const byId = (id: string) => document.getElementById(id)!;

beforeEach(() => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
afterEach(() => document.body.replaceChildren());

test.each([
  ['a menu item to the button of the menu', 'trigger'],
  ['a row that the Tab key skips to the link in its list item', 'link'],
  ['a field to the field itself', 'field'],
])('returns the focus from %s', (_case, target) => {
  // The menu item finds its target through `aria-labelledby`. The row can't be reached with Tab,
  // so the search moves to its list item, passes over the button with `tabindex="-1"` and ends at
  // the link. The field can be reached and is its own target.
  document.body.innerHTML = `
    <button id="trigger"></button>
    <div role="menu" aria-labelledby="trigger"><button data-from="trigger"></button></div>
    <li><div tabindex="-1" data-from="link"></div><button tabindex="-1"></button><a id="link" href="/"></a></li>
    <input id="field" data-from="field">`;
  document.querySelector<HTMLElement>(`[data-from="${target}"]`)!.focus();
  expect(focusReturnTarget()).toBe(byId(target));
});

test('returns the focus from a popup whose field takes the focus as soon as the popup opens', async () => {
  document.body.innerHTML = '<button id="opener"></button>';
  let giveBack = () => false;
  function Popup({ open }: { open: boolean }) {
    const back = useFocusReturn(open);
    // Hands the latest callback to the test. It changes once the popup has opened, because it
    // depends on the remembered element.
    useEffect(() => {
      giveBack = back;
    }, [back]);
    return open && <input id="search" autoFocus />;
  }
  renderElement(<Popup open={false} />);
  byId('opener').focus();
  renderElement(<Popup open />);
  expect(document.activeElement).toBe(byId('search'));

  let landed = false;
  // The callback also sets state, so it has to run inside `act`.
  await act(async () => void (landed = giveBack()));
  expect(landed).toBe(true);
  expect(document.activeElement).toBe(byId('opener'));
});

test.each([
  ['nowhere', '', 'composer'],
  ['in a search field', '<input id="typing">', 'typing'],
  ['in a field of a dialog', '<div role="dialog"><input id="typing"></div>', 'composer'],
])(
  'focuses the chat composer unless the user types in a field outside dialogs: %s',
  async (_place, other, focused) => {
    // The hidden composer comes first on purpose: it has no client rects, so `focusComposer` must
    // pass over it.
    document.body.innerHTML = `${other}
    <div class="vl-chat-composer" hidden><textarea></textarea></div>
    <div class="vl-chat-composer"><textarea id="composer">Draft</textarea></div>`;
    document.getElementById('typing')?.focus();
    focusComposer({ delay: 1 });
    // Wait until the delayed call has run. Otherwise the search field case would pass at once,
    // before anything could take its focus.
    await new Promise((done) => setTimeout(done, 20));
    await expect.poll(() => document.activeElement?.id).toBe(focused);
    // The caret belongs behind the draft, and "Draft" has 5 characters.
    if (focused === 'composer')
      expect((byId('composer') as HTMLTextAreaElement).selectionStart).toBe(5);
  },
);
