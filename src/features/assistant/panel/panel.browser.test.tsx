/*
 * Tests the assistant panel in a real browser, together with the chat store and a test service
 * that is reset before each test. Each test renders the panel through `show`, whose width decides
 * whether the panel covers the page or stands beside it, and then works with it mostly through the
 * shared locators. The tests cover focus and Escape, the move into a separate window, the choice
 * of the active thread, and the focus after sending.
 */
import { service } from '#base/testing/service.ts';
import type { ReactNode } from 'react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { MemoryRouter } from 'react-router';
import { renderElement } from '#base/testing/renderElement.ts';
import { getDesktopWindows } from '#hosts/desktop/systemShell.ts';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { useCloseByEscape } from '#ui/environment/useCloseByEscape.ts';
import '#ui/styles/styles.css';
import { useChatStore } from '../chat/chatStore.ts';
import { activeThread } from '../chat/threads/threadLists.ts';
import { newChatThread } from '../chat/threads/thread.ts';
import { AssistantPanel } from './AssistantPanel.tsx';

/**
 * Without `exact`, a name would also match as a part of a longer button name.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const panel = page.getByRole('dialog', { name: 'Assistant' });
const field = page.getByRole('textbox', { name: 'Message to the assistant' });

/**
 * The in-memory router serves the links in the panel without changing the address of the test
 * page. A test can call this again with another width while the panel is open, as the first test
 * does.
 */
const show = (availableWidth: number, shown: ReactNode = 'The page') =>
  renderElement(
    <MemoryRouter>
      <div className="vl-page">{shown}</div>
      <AssistantPanel
        hidden={false}
        liftedForTabs={false}
        container={null}
        availableWidth={availableWidth}
      />
    </MemoryRouter>,
  );

beforeEach(async () => {
  // The reset comes before the sign-in, so that the stored tokens belong to the fresh state of the
  // service.
  await service.reset();
  storeTokens(await service.signIn());
  await page.viewport(1200, 800);
});

test('covers the page only if there is no room beside it, and closes at Escape', async () => {
  // One pixel less than `drawerNeeds`, which is 800 + 320 = 1120. The page can't keep its 800
  // pixels beside the narrowest drawer, so the panel opens as a modal dialog and the page becomes
  // inert.
  show(1119);
  const behind = document.querySelector<HTMLElement>('.vl-page')!;
  await button('Open the assistant').click();
  await expect.element(panel).toHaveAttribute('aria-modal', 'true');
  expect(behind.inert).toBe(true);
  await expect.element(button('Close the assistant')).toBeVisible();
  const first = panel.getByRole('button').first();
  await expect.element(first).toHaveFocus();
  // Shift+Tab leaves the first button backwards, and Tab must return to it. This shows that the
  // focus goes round inside the modal panel and doesn't reach the page.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}{Tab}');
  await expect.element(first).toHaveFocus();

  show(1120);
  await expect.element(panel).not.toHaveAttribute('aria-modal');
  expect(behind.inert).toBe(false);
  expect(document.body).toHaveClass('vl-assistant-drawer-open');

  // The event goes straight to the panel, wherever the focus is. It has to bubble to reach
  // listeners on the ancestors.
  panel.element().dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  await expect.element(panel).not.toBeInTheDocument();
  expect(document.body).not.toHaveClass('vl-assistant-drawer-open');
  await expect.element(button('Open the assistant')).toHaveFocus();
});

test("keeps the user's text when the panel moves into a separate window and back, and closes the window with the page", async () => {
  const host = installDesktopShell();
  // The desktop shell is a global property of the page, so it is removed even if the test fails.
  // Otherwise the later tests would also run as in the desktop application.
  onTestFinished(() => void Reflect.deleteProperty(window, 'appshell'));
  const id = 'vorlane-assistant';
  await getDesktopWindows()!.open({ id, bounds: { width: 440, height: 680 } } as never);

  show(1200);
  await button('Open the assistant').click();
  await field.fill('What did we decide?');
  // Keeps the element itself, not only its text. The comparisons below show that the same element
  // moves between the documents and isn't rendered anew, which would lose state that lives only in
  // the DOM.
  const written = field.element();
  await button('Float over the page').click();
  // An empty address together with the name of an open window returns that window without loading
  // anything into it.
  const own = window.open('', id)!;
  await expect.poll(() => written.ownerDocument === own.document).toBe(true);
  expect(own.document.title).toBe('Assistant');

  // The `page` locators search the document of the test page, so elements in the separate window
  // are found through its own document.
  const back = own.document.querySelector<HTMLElement>('[aria-label="Put beside the page"]')!;
  back.dispatchEvent(new PointerEvent('pointerover', { bubbles: true }));
  const hint = () => own.document.querySelector('[role=tooltip]')?.textContent;
  await expect.poll(hint).toBe('Put beside the page');
  back.click();
  await expect.element(field).toHaveValue('What did we decide?');
  expect(field.element()).toBe(written);
  expect(own.closed).toBe(true);
  // One entry is expected, so the window was focused exactly once up to here.
  expect(host.inputsOf('Windows.focus')).toEqual([{ id }]);

  await button('Float over the page').click();
  const second = window.open('', id)!;
  await expect.poll(() => written.ownerDocument === second.document).toBe(true);
  // Imitates leaving the page without a real navigation, which would end the test. The window is
  // closed while the event is dispatched, so the next line needs no polling.
  window.dispatchEvent(new PageTransitionEvent('pagehide'));
  expect(second.closed).toBe(true);
});

test('opens no project thread after a thread was deleted in the panel', async () => {
  show(1200);
  await button('Open the assistant').click();
  await button('All threads').click();
  const thread = page.getByRole('button', { name: /^Spring and neap tides/ });
  await thread.click();
  // This is the getter, not a snapshot: each `chat()` below reads the state of that moment.
  const chat = useChatStore.getState;
  await expect.poll(() => activeThread(chat()).title).toBe('Spring and neap tides');
  // Puts a project thread at the head of the list. If the panel simply took the first remaining
  // thread after the deletion, it would open this one, and the last expectation would fail.
  const ofProject = { ...newChatThread('mill'), threadId: 'wheel' };
  useChatStore.setState(({ threads }) => ({ threads: [ofProject, ...threads] }));
  await button('All threads').click();
  (thread.element().nextElementSibling as HTMLElement).click();
  await button('Delete').click();
  await expect.element(thread).not.toBeInTheDocument();
  expect(activeThread(chat()).projectId).toBeUndefined();
});

test('begins a personal thread when the panel is reopened after a project thread was active', async () => {
  show(1200);
  await button('Open the assistant').click();
  await expect.element(field).toBeVisible();
  await button('Close the assistant').click();
  const chat = useChatStore.getState;
  // Makes a project thread active while the panel is closed, so the change to a personal thread
  // can only come from reopening the panel.
  chat().beginThread('mill');
  await button('Open the assistant').click();
  await expect.poll(() => activeThread(chat()).projectId).toBeUndefined();
});

test('closes an open file at the first Escape, and the panel at the second', async () => {
  show(1119);
  await button('Open the assistant').click();
  await field.fill('Write a document about the tides');
  await userEvent.keyboard('{Enter}');
  await panel.getByRole('button', { name: /tides/i }).last().click();
  const file = page.getByRole('region', { name: 'File from the assistant' });
  await expect.element(file).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(file).not.toBeInTheDocument();
  await expect.element(panel).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(panel).not.toBeInTheDocument();

  await button('Open the assistant').click();
  await panel.getByRole('button', { name: /tides/i }).last().click();
  await expect.element(file).toBeVisible();
  (button('Close the assistant').element() as HTMLElement).click();
  await expect.element(panel).not.toBeInTheDocument();
  // The panel is closed and must ignore the key, so its file stays open.
  await userEvent.keyboard('{Escape}');
  await button('Open the assistant').click();
  await expect.element(file).toBeVisible();
});

test('closes the panel at the first Escape, and a drawer on the page below at the second', async () => {
  const closeBelow = vi.fn();
  function Drawer() {
    useCloseByEscape(true, closeBelow);
    return null;
  }
  // The drawer registers for Escape while the panel is still closed. The panel, opened later, must
  // take the first key press alone, and the drawer gets the second one only after the panel has
  // gone.
  show(1119, <Drawer />);
  await button('Open the assistant').click();
  await expect.element(panel).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(panel).not.toBeInTheDocument();
  expect(closeBelow).not.toHaveBeenCalled();
  await userEvent.keyboard('{Escape}');
  expect(closeBelow).toHaveBeenCalledOnce();
});

test('lets the user type on after a click on “Send”', async () => {
  show(1200);
  await button('Open the assistant').click();
  await field.fill('Who carries the lathe?');
  // Holds back the answer, so that “Stop” stays visible while the focus is checked. After the
  // release, the button must become “Send” again.
  await service.hold('POST /profile/chat:stream');
  await button('Send').click();
  await expect.element(button('Stop')).toBeVisible();
  await expect.element(field).toHaveFocus();
  await service.release();
  await expect.element(button('Send')).toBeVisible();
});
