/*
 * Drives the whole chat page in a browser against a scriptable test service. Before each test, the
 * service is reset, a new session begins and the page is drawn at `/chat` with a new thread. To
 * make a race repeatable, a test holds a call of the service, acts while the page is waiting for
 * it, and then releases it. Most steps go through what a user can see and click; the store is used
 * directly for changes that come from elsewhere or that the screen does not show.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Link, MemoryRouter, Route, Routes } from 'react-router';
import { renderElement } from '#base/testing/renderElement.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { FrameContext } from '#ui/page/frameContext.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useAssistantCapabilityStore } from '#features/account/capabilities/capabilityStore.ts';
import { patchProject } from '#features/projects/patchProject.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { chatSessionsApi } from './api.ts';
import { useChatStore } from './chatStore.ts';
import ChatThreadPage from './ChatThreadPage.tsx';
import { activeThread } from './threads/threadLists.ts';

/**
 * A locator looks for its element again at each use, so these constants stay valid when the page
 * is drawn anew.
 */
const field = page.getByRole('textbox', { name: 'Message to the assistant' });
const send = page.getByRole('button', { name: 'Send', exact: true });
const stop = page.getByRole('button', { name: 'Stop', exact: true });
/**
 * An attached item is recognized by the button that removes it. This covers files as well as
 * moments.
 */
const chip = (title: string) => page.getByRole('button', { name: `Remove “${title}”` });
const question = (text: string) => page.getByRole('paragraph').filter({ hasText: text });

const plan = () => new File(['Sand the table'], 'plan.txt', { type: 'text/plain' });

/**
 * Goes through the menu like a user, but the browser's own file dialog must not open, because a
 * test cannot operate it. Therefore, `click` of this one input is replaced before the menu item is
 * chosen, and the file is then set on the input directly.
 */
async function attach(file: File): Promise<void> {
  await page.getByRole('button', { name: 'Add pictures or files' }).click();
  const chooser = document.querySelector<HTMLInputElement>('input[type=file]')!;
  chooser.click = () => {};
  await page.getByRole('menuitem', { name: 'Add files' }).click();
  await userEvent.upload(chooser, file);
}

/**
 * The router reads `initialEntries` only when it is mounted, so the address is also its key:
 * another address mounts a new router, but the same address keeps the current one. With
 * `inWorkspace`, `ChatThreadPage` chooses the kind `thread`, which has no list of threads beside
 * the chat.
 */
function drawChat(address = '/chat'): void {
  renderElement(
    <MemoryRouter key={address} initialEntries={[address]}>
      <FrameContext value={{ framed: true, inWorkspace: true }}>
        <ToastProvider>
          <div style={{ height: 700, display: 'flex' }}>
            <Routes>
              <Route path="/chat/:threadId?" element={<ChatThreadPage />} />
              <Route path="/projects/:projectId/threads" element={<ChatThreadPage />} />
            </Routes>
          </div>
          <Link to="/chat">New</Link>
        </ToastProvider>
      </FrameContext>
    </MemoryRouter>,
  );
}

// The tokens come from the service after its reset and are stored after the old session has ended.
// Waiting for the field ensures that each test begins with a composer that it can use.
beforeEach(async () => {
  await service.reset();
  resetSession();
  storeTokens(await service.signIn());
  drawChat();
  await expect.element(field).toBeVisible();
});

test('keeps only what the user types during an upload as the start of the next message', async () => {
  await page.viewport(1024, 768);
  // The tests share one window, so its size must be restored even if this test fails.
  onTestFinished(() => page.viewport(414, 896));
  await attach(plan());
  await field.fill('What does this say?');
  // The upload comes before the question itself, so holding its first call keeps the question in
  // preparation for as long as the test needs.
  await service.hold('POST /moment-assets/uploads:initiate');
  await send.click();
  await expect.element(stop).toBeVisible();
  await expect.element(field).toHaveFocus();
  // The field still contains the question at this point, so it now reads “What does this say?
  // And”. Once the question is sent, only the part typed since then may remain, without its
  // leading space: “And”.
  await userEvent.keyboard(' And');
  await service.release();
  await expect.element(question('What does this say?')).toBeVisible();
  await expect.element(chip('plan.txt')).not.toBeInTheDocument();
  await expect.element(field).toHaveValue('And');
  await userEvent.keyboard(' who?');
  await expect.element(field).toHaveValue('And who?');
  // Wait for the request, so that it does not arrive during the next test.
  const calls = async () => (await service.requests()).map(({ call }) => call);
  await expect.poll(calls).toContain('POST /profile/chat:stream');
});

test('does not send the draft if the user clicks “Stop” just as the answer ends', async () => {
  await service.holdProcessing();
  await field.fill('When are the tides highest?');
  await send.click();
  await expect.element(stop).toBeVisible();
  await field.fill('And then we');
  // The same element serves as “Stop” and then under another label. The test keeps the element
  // itself, because the locator `stop` no longer finds it once the label has changed.
  const button = stop.element() as HTMLElement;
  // The observer runs right after the label changes, before the browser handles further input. The
  // click thus hits the button at the earliest moment after the change, when it must not count as
  // a click on “Send”.
  new MutationObserver(() => button.click()).observe(button, { attributeFilter: ['aria-label'] });
  await service.release();
  await expect.element(send).toBeEnabled();
  await expect.element(field).toHaveValue('And then we');
});

test('sends a file even if the user leaves the page, and warns before the window is closed', async () => {
  await attach(plan());
  await field.fill('What does this say?');
  await service.hold('POST /moment-assets/uploads:initiate');
  await send.click();
  await expect.element(stop).toBeVisible();
  // Removes the page while the upload is held. From here on, the sending has to go on without any
  // component.
  renderElement(null);
  // `dispatchEvent` returns false if a listener has called `preventDefault`, which is how a page
  // asks the browser to warn before closing.
  expect(window.dispatchEvent(new Event('beforeunload', { cancelable: true }))).toBe(false);
  await service.release();
  // No page is left that could show the message, so the test looks for it in the store.
  await expect
    .poll(() => activeThread(useChatStore.getState()).messages[0]?.inputReferences)
    .toMatchObject([{ title: 'plan.txt' }]);
});

test('keeps text and files in the composer if the user stops a question before it is sent', async () => {
  await attach(plan());
  await field.fill('What does this say?');
  await service.hold('POST /moment-assets/uploads:initiate');
  await send.click();
  await stop.click();
  await service.release();
  await expect.element(send).toBeEnabled();
  await expect.element(chip('plan.txt')).toBeVisible();
  await expect.element(field).toHaveValue('What does this say?');
  // “Send” has become available again, so the sending is over and a stream request would already
  // be in this list.
  const calls = (await service.requests()).map(({ call }) => call);
  expect(calls).not.toContain('POST /profile/chat:stream');
});

test('can still stop an upload after the thread was deleted elsewhere', async () => {
  await field.fill('When are the tides highest?');
  await send.click();
  // The thread needs an id from the service before it can be deleted there. The sources show that
  // the first answer has arrived.
  await expect.element(page.getByText('Sources (')).toBeVisible();
  await attach(plan());
  await field.fill('What does this say?');
  await service.hold('POST /moment-assets/uploads:initiate');
  await send.click();
  await expect.element(stop).toBeVisible();
  const { key, threadId } = activeThread(useChatStore.getState());
  // Deletes the thread past the store, as another device would. The store learns of it only
  // through the refresh that follows. The upload is still held meanwhile, and “Stop” must still
  // reach it.
  await chatSessionsApi.deleteChatSession(threadId!);
  await useChatStore.getState().refreshThread(key);
  await expect.element(page.getByText('This thread was deleted elsewhere')).toBeVisible();
  await stop.click();
  await service.release();
  await expect.element(send).toBeEnabled();
  await expect.element(field).toHaveValue('What does this say?');
});

test('ignores the shortcut for the execution mode while another thread is being answered', async () => {
  await field.fill('When is low water?');
  await service.hold('POST /profile/chat:stream');
  await send.click();
  await expect.element(stop).toBeVisible();
  // Leaves the first thread waiting for its answer and shows a new one. “Stop” disappears because
  // the new thread is idle, but `setExecutionMode` checks all threads, so the mode must stay
  // locked.
  useChatStore.getState().beginThread(undefined, '', () => false);
  await expect.element(stop).not.toBeInTheDocument();
  const { executionMode } = useChatStore.getState();
  await field.click();
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
  // Shift+Tab normally moves the focus backwards. The field must keep it even when the shortcut
  // has no effect.
  await expect.element(field).toHaveFocus();
  expect(useChatStore.getState().executionMode).toBe(executionMode);
  await service.release();
});

test('attaches a file that is dropped on the field, but leaves dropped text to the browser', async () => {
  // Returns whether the browser may handle the drop itself: `dispatchEvent` gives true for the
  // text, which the browser inserts, and false for the file, because the page has called
  // `preventDefault` to attach it.
  const drop = (fill: (dropped: DataTransfer) => void) => {
    const dataTransfer = new DataTransfer();
    fill(dataTransfer);
    const event = new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true });
    return field.element().dispatchEvent(event);
  };
  expect(drop((dropped) => dropped.setData('text/plain', 'Oak'))).toBe(true);
  expect(drop((dropped) => void dropped.items.add(plan()))).toBe(false);
  await expect.element(chip('plan.txt')).toBeVisible();
});

test('suggests moments after an at sign, and Enter does not send while the list is open', async () => {
  const options = page.getByRole('option');
  await field.fill('sam@');
  await expect.element(options.first()).not.toBeInTheDocument();
  await field.fill('See @tide');
  await expect.element(options.first()).toBeVisible();
  await userEvent.keyboard('{Escape}{ArrowLeft}');
  await expect.element(options.first()).not.toBeInTheDocument();
  await field.fill('See @tides');
  await expect.element(options.first()).toHaveTextContent('how tides work');
  await userEvent.keyboard('{Enter}');
  await expect.element(options.first()).toBeVisible();
  await userEvent.keyboard('{ArrowDown}{Enter}');
  await expect.element(chip('Evening class: how tides work')).toBeVisible();
  await expect.element(field).toHaveValue('See ');
  await userEvent.keyboard('this{Enter}');
  await expect.element(question('See this')).toBeVisible();
});

test('shows the skills when the user asks for them, and not again after a question', async () => {
  // Merges the one capability into the others, because `setState` replaces nested objects as a
  // whole.
  useAssistantCapabilityStore.setState(({ capabilities }) => ({
    capabilities: { ...capabilities, skills: true },
  }));
  const choose = page.getByRole('button', { name: 'Choose a skill' });
  const skills = page.getByRole('link', { name: 'Manage skills' });
  await field.fill('@tides');
  await expect.element(page.getByRole('option').first()).toBeVisible();
  await choose.click();
  await expect.element(skills).toBeVisible();
  // Hides the skills, so that the next click has to show them again, this time with an empty
  // field.
  await choose.click();
  await field.fill('');
  await choose.click();
  await expect.element(skills).toBeVisible();
  await field.fill('What is open?');
  await send.click();
  await expect.element(question('What is open?')).toBeVisible();
  await expect.element(send).toBeVisible();
  // Sending also empties the field. An empty field alone must not bring the skills back.
  await expect.element(skills).not.toBeInTheDocument();
});

test('undo restores text that was removed by choosing a moment or by sending', async () => {
  const undo = () => userEvent.keyboard('{ControlOrMeta>}z{/ControlOrMeta}');
  // The wave takes two UTF-16 units, so the at sign is at offset 7 in the field, although only six
  // characters precede it. A count in characters would remove the wrong part of the text.
  await field.fill('See 🌊 @tides');
  await expect.element(page.getByRole('option').first()).toBeVisible();
  await userEvent.keyboard('{ArrowDown}{Enter}');
  await expect.element(field).toHaveValue('See 🌊 ');
  // A browser usually forgets its undo steps when a script assigns a field's value. Removing the
  // text must therefore be a step that the browser can undo, here and after sending below.
  await undo();
  await expect.element(field).toHaveValue('See 🌊 @tides');
  await field.fill('What is open?');
  await userEvent.keyboard('{Enter}');
  await expect.element(question('What is open?')).toBeVisible();
  await expect.element(field).toHaveValue('');
  await undo();
  await expect.element(field).toHaveValue('What is open?');
});

test('uploads no file if an attached moment cannot be read', async () => {
  await field.fill('@tides');
  await expect.element(page.getByRole('option').first()).toBeVisible();
  await userEvent.keyboard('{ArrowDown}{Enter}');
  await expect.element(chip('Evening class: how tides work')).toBeVisible();
  await attach(plan());
  await field.fill('Compare these');
  // The attached moment is now missing from the service. Moments must be read before files are
  // uploaded, or else a question that cannot be sent would leave an uploaded file behind.
  await service.script('GET /moments/*', { status: 404 });
  await send.click();
  await expect.element(send).toBeEnabled();
  await expect.element(page.getByRole('alert')).toHaveTextContent('is no longer available');
  await expect.element(chip('plan.txt')).toBeVisible();
  await expect.element(field).toHaveValue('Compare these');
  const calls = (await service.requests()).map(({ call }) => call);
  expect(calls).not.toContain('POST /moment-assets/uploads:initiate');
});

test('loads the messages of the thread that replaces a deleted one', async () => {
  // `activeKey` is taken before the list loads, so it belongs to the empty thread from
  // `beforeEach`. Loading the list provides the threads that can take its place.
  const { loadThreads, deleteThread, activeKey } = useChatStore.getState();
  await loadThreads();
  await deleteThread(activeKey);
  await expect.poll(() => activeThread(useChatStore.getState()).historyLoaded).toBe(true);
});

test('says that other members of the project can read along while a recording runs in its thread', async () => {
  // The address names a project but no thread, so the chat begins a new thread in the project.
  drawChat('/projects/sample-mill-lane/threads');
  const project = page.getByText('Project · Mill Lane workshop');
  await expect.element(project).not.toHaveTextContent('Members');
  // Replaces all recordings, so that “fair” is the only one and only its phase differs between
  // calls.
  const record = (phase: 'live' | 'ended') =>
    useWorkspaceMeetingStore.setState({
      recordings: {
        fair: {
          key: 'fair',
          startedAt: 0,
          elapsed: 9,
          segments: [],
          phase,
          project: { id: 'sample-mill-lane', name: '' },
        },
      },
    });
  // The hint needs three things at once: a live recording, its link to this thread, and more than
  // one member. The steps below go from two members to one and back, and then end the recording.
  record('live');
  const { key } = activeThread(useChatStore.getState());
  useWorkspaceMeetingStore.getState().setThreadMeeting(key, { kind: 'recording', key: 'fair' });
  patchProject('sample-mill-lane', { member_count: 2 });
  await expect.element(project).toHaveTextContent('Members can read along');
  patchProject('sample-mill-lane', { member_count: 1 });
  await expect.element(project).not.toHaveTextContent('Members');
  patchProject('sample-mill-lane', { member_count: 2 });
  await expect.element(project).toHaveTextContent('Members can read along');
  record('ended');
  await expect.element(project).not.toHaveTextContent('Members');
});

test('keeps showing the answer above the request for the content of a new note', async () => {
  await field.fill('When are the tides highest?');
  await send.click();
  const answer = page.getByText('how tides work').first();
  await expect.element(answer).toBeVisible();
  // Waits until the answer is complete, so that the turn does not change the proposals after the
  // test has set them.
  await expect.element(send).toBeVisible();
  const note = { proposal_id: 'note', server: 'vorlane', tool: 'create_moment', summary: '' };
  // A proposal for a new moment without any arguments has no content yet, so the chat asks the
  // user for it instead of offering to confirm.
  const draft = { ...note, arguments: {}, destructive: false, status: 'pending' } as const;
  useChatStore.setState(({ threads }) => ({
    threads: threads.map((thread) => ({ ...thread, proposals: [draft] })),
  }));
  await expect.element(page.getByText('Send me the content you want to keep')).toBeVisible();
  await expect.element(answer).toBeVisible();
});

test('lets screen readers read each new answer once, but no answer of a thread that is opened', async () => {
  const announced: string[] = [];
  let latest = '';
  // The observer runs for changes anywhere in the page. Comparing with `latest` counts a text
  // once, however often other parts change while it stays. An emptied output resets `latest`, so a
  // text that is announced again later counts again.
  const observer = new MutationObserver(() => {
    const output = document.querySelector('[data-profile-chat-scroll] output.sr-only');
    const text = output?.textContent ?? '';
    if (text && text !== latest) announced.push(text);
    latest = text;
  });
  observer.observe(document.body, { childList: true, characterData: true, subtree: true });
  onTestFinished(() => observer.disconnect());
  const ask = async (text: string) => {
    await field.fill(text);
    await send.click();
  };
  await ask('When are the tides highest?');
  // The pattern allows no brackets or asterisks before “how tides work”: screen readers are to get
  // plain words, not the marks of links or emphasis. The array must have exactly one entry, so the
  // answer is not read in pieces.
  await expect.poll(() => announced).toEqual([expect.stringMatching(/^[^[\]*]*how tides work/)]);
  const authors = page.getByRole('heading', { name: /^(You|Assistant)$/ });
  expect(authors.elements().map((author) => author.textContent)).toEqual(['You', 'Assistant']);
  // The headings must scroll with the list. Otherwise, the whole page could be scrolled, too.
  const list = document.querySelector('[data-profile-chat-scroll]')!;
  expect(list.contains((authors.first().element() as HTMLElement).offsetParent)).toBe(true);
  const answer = page.getByText('how tides work').first();

  const { key, threadId } = activeThread(useChatStore.getState());
  // The URL may still be changing to that of the thread, so begin the next one by its URL, too.
  await page.getByRole('link', { name: 'New' }).click();
  await expect.element(answer).not.toBeInTheDocument();
  // Opens the thread from the store, and further down from its URL after a new sign-in. Neither
  // may announce the old answer, which the length of 2 after the next question proves for both.
  useChatStore.getState().showThread(key);
  await expect.element(answer).toBeVisible();
  resetSession();
  storeTokens(await service.signIn());
  drawChat(`/chat/${threadId}`);
  await expect.element(answer).toBeVisible();
  await ask('What can you do?');
  await expect.poll(() => announced).toHaveLength(2);
  expect(announced[1]).toContain('Remind me');
});

test('shows the progress of a discarded proposal on “Discard”, not on “Confirm”', async () => {
  await field.fill('Remind me to oil the lathe');
  await send.click();
  const discard = page.getByRole('button', { name: 'Discard' });
  await expect.element(discard).toBeEnabled();
  // Keeps the proposal in the state of being discarded, so that the busy mark can be checked on
  // both buttons.
  await service.hold('POST /profile/chat/proposals/*:resolve');
  await discard.click();
  await expect.element(discard).toHaveAttribute('aria-busy', 'true');
  const confirm = page.getByRole('button', { name: 'Confirm' });
  await expect.element(confirm).not.toHaveAttribute('aria-busy');
  await service.release();
  await expect.element(discard).not.toBeInTheDocument();
});

test('on a phone, nothing moves when the suggested questions have loaded', async () => {
  // Removes the page from `beforeEach`, which may already show the questions. Drawing the same
  // address again would otherwise keep the mounted router.
  renderElement(null);
  resetSession();
  storeTokens(await service.signIn());
  // The call must be held before the page is drawn, because the page asks for the questions by
  // itself.
  await service.hold('POST /profile/chat/starters');
  drawChat();
  const title = page.getByRole('heading', { name: 'What shall we work on?' });
  await expect.element(title).toBeVisible();
  const top = () => title.element().getBoundingClientRect().top;
  const topWhileLoading = top();
  await service.release();
  await expect.element(page.getByRole('button', { name: 'What can you do?' })).toBeVisible();
  // Compares exact positions: even a shift by a fraction of a pixel fails.
  expect(top()).toBe(topWhileLoading);
});
