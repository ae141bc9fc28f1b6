/*
 * Checks in a real browser how the chat page, its address, the chat store and the service stay in
 * step. This covers which thread an address opens, when the address changes, and what becomes of
 * drafts, files and failed questions. `open` mounts the page in a memory router, then a test acts
 * through links, fields or the stores. The service can be told to fail a call or hold its answer
 * back, which gives a test time to act between request and response.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Link, MemoryRouter, Route, Routes, useLocation, useNavigate } from 'react-router';
import { comeBackLater } from '#base/testing/comeBackLater.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { useAssistantCapabilityStore } from '#features/account/capabilities/capabilityStore.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { projectApi } from '#features/projects/api.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { createAssistantTaskState } from '#routing/assistantTask.ts';
import { unsentThreadPath } from '#routing/threadRoute.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { FrameContext } from '#ui/page/frameContext.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import ChatThreadPage from '../ChatThreadPage.tsx';
import { chatSessionsApi } from '../api.ts';
import { useChatStore } from '../chatStore.ts';
import { readTexts } from '../drafts/storedTexts.ts';
import { newChatThread } from '../threads/thread.ts';
import { isAnswering } from '../threads/thread.ts';
import { activeThread } from '../threads/threadLists.ts';

/**
 * Locators search again at each use, so one constant serves all tests, even after the page has
 * been mounted anew.
 */
const field = page.getByRole('textbox', { name: 'Message to the assistant' });
const failure = page.getByText('This content doesn’t exist or was deleted');

// Drafts, session and service data all outlive a single test, so each of them is reset here.
beforeEach(async () => {
  await service.reset();
  // Earlier tests may have stored drafts.
  localStorage.clear();
  sessionStorage.clear();
  resetSession();
  // Comes last, so that the tokens belong to the service after its reset and to the new session.
  storeTokens(await service.signIn());
});

/**
 * The memory router doesn't change the browser's own address, so this shows path and query as text
 * for the tests. The button steps back in the router's history.
 */
function Address() {
  const { pathname, search } = useLocation();
  const navigate = useNavigate();
  return (
    <>
      <button onClick={() => void navigate(-1)}>Go back</button>
      <output data-testid="address">{pathname}</output>
      <output data-testid="query">{search}</output>
    </>
  );
}

/**
 * `inWorkspace` is false for the layout without a sidebar, where the page has its own list of
 * threads. `other` is the thread behind the link “Other” and matters just to a test that clicks
 * it. Addresses outside the chat, such as `/timeline`, render nothing, so going there unmounts the
 * chat. The state of the link “Task” is created once, when `open` is called.
 */
function open(address: string, inWorkspace: boolean, other = ''): void {
  renderElement(
    <MemoryRouter initialEntries={[address]}>
      <FrameContext value={{ framed: true, inWorkspace }}>
        <ToastProvider>
          <Address />
          <Link to="/timeline">Timeline</Link>
          <Link to="/chat">New</Link>
          <Link to={`/chat/${other}`}>Other</Link>
          <Link to="/chat" state={createAssistantTaskState({ prompt: 'Sum up my week' })}>
            Task
          </Link>
          <div style={{ height: 700, width: 1000, display: 'flex' }}>
            <Routes>
              <Route path="/chat/:threadId?" element={<ChatThreadPage />} />
              <Route path="/projects/:projectId/threads/:threadId?" element={<ChatThreadPage />} />
              <Route path="*" element={null} />
            </Routes>
          </div>
        </ToastProvider>
      </FrameContext>
    </MemoryRouter>,
  );
}

/**
 * Builds the paste event by hand, with a tiny GIF as its file. It must bubble, because React
 * listens at the root and not at the field. The field has to exist already, so tests wait for it
 * first.
 */
function pastePlan(): void {
  const plan = new DataTransfer();
  plan.items.add(new File(['GIF89a'], 'plan.gif', { type: 'image/gif' }));
  const paste = new ClipboardEvent('paste', { clipboardData: plan, bubbles: true });
  field.element().dispatchEvent(paste);
}

// The link's task is created in `open`, before the clock is moved, so it is about two minutes old
// when it is clicked.
test('puts an old task into the text field instead of sending it', async () => {
  open('/timeline', true);
  const now = Date.now();
  // Fakes nothing but `Date`. Real timers must go on, or the waiting assertions would hang.
  vi.useFakeTimers({ toFake: ['Date'], now: now + 2 * 60_000 });
  onTestFinished(() => void vi.useRealTimers());
  await page.getByRole('link', { name: 'Task' }).click();
  await expect.element(field).toHaveValue('Sum up my week');
  // A filled field alone doesn't prove that nothing was sent, so the calls are checked too.
  expect((await service.requests()).map(({ call }) => call)).not.toContain(
    'POST /profile/chat:stream',
  );
});

test('stores a task on the device until the service has received it', async () => {
  open('/timeline', true);
  // Scripted before the click, since the task is sent as soon as the chat opens.
  await service.script('POST /profile/chat:stream', { status: 400 });
  await page.getByRole('link', { name: 'Task' }).click();
  await expect.element(page.getByRole('button', { name: 'Retry' })).toBeVisible();
  // Expects exactly one stored text, so a second copy of the task would fail the test as well.
  expect(Object.values(readTexts())).toEqual(['Sum up my week']);
});

test('suggests tasks only after the list of recordings has loaded or failed to load', async () => {
  // The answer is an error and is also held back, so the test sees the time before the failure and
  // the time after it.
  await service.script('GET /moments', { status: 400, held: true });
  open('/chat', true);
  // Loads everything else first. Otherwise the suggestions might be missing for another reason
  // than the recordings.
  await Promise.all([
    useProfileStore.getState().loadProfile(),
    useChatStore.getState().loadThreads(),
    useAssistantCapabilityStore.getState().load(),
  ]);
  await expect.element(field).toBeVisible();
  const ofNewcomers = page.getByRole('button', { name: /^Plan my day/ });
  await expect.element(ofNewcomers).not.toBeInTheDocument();
  await service.release();
  await expect.element(ofNewcomers).toBeVisible();
  await expect.element(page.getByRole('button', { name: /^Write my weekly report/ })).toBeVisible();
});

// The address has no thread, so `ThreadHeader` treats the thread as not stored and links its
// breadcrumb to the tab `meetings`.
test('names the project above a new thread, and links to its recordings', async () => {
  const { project_id } = await projectApi.createProject({ name: 'Spring fair', description: '' });
  open(`/projects/${project_id}/threads`, true);
  await page.getByRole('link', { name: 'Spring fair' }).click();
  await expect
    .element(page.getByTestId('address'))
    .toHaveTextContent(`/projects/${project_id}/meetings`);
});

// Tries both ways out of the missing thread: the button for a new thread, and then a thread from
// the list.
test('opens other threads after one that does not exist', async () => {
  open('/chat/gone', false);
  await expect.element(failure).toBeVisible();
  await page.getByRole('button', { name: 'New thread' }).click();
  await expect.element(field).toBeVisible();
  await expect.element(failure).not.toBeInTheDocument();

  // Starts again at the missing address, because the first half has already left it.
  open('/chat/gone', false);
  await page.getByRole('button', { name: /^Spring and neap tides/ }).click();
  await expect.element(field).toBeVisible();
});

// The link “New” has two effects here. Coming from the timeline it brings back the failed
// question, but when that question is already on screen it opens an empty thread.
test('shows a failed first question again when the user comes back', async () => {
  open('/chat', true);
  await service.script('POST /profile/chat:stream', { status: 400 });
  await field.fill('Who carries the lathe?');
  await userEvent.keyboard('{Enter}');
  const question = page.getByRole('paragraph').filter({ hasText: 'Who carries the lathe?' });
  const retry = page.getByRole('button', { name: 'Retry' });
  await expect.element(retry).toBeVisible();
  await page.getByRole('link', { name: 'Timeline' }).click();
  await expect.element(field).not.toBeInTheDocument();
  await page.getByRole('link', { name: 'New' }).click();
  await expect.element(question).toBeVisible();
  await page.getByRole('link', { name: 'New' }).click();
  await expect.element(question).not.toBeInTheDocument();
});

test('opens a failed first question by its own URL, and changes the URL once the question is sent', async () => {
  await service.script('POST /profile/chat:stream', { status: 400 });
  // Asked through the store before any page is open. The scripted error meets this call, so the
  // later retry gets a normal answer.
  await useChatStore.getState().ask('Is there a ferry tonight?');
  const { key } = useChatStore.getState().threads[0]!;
  // Makes another thread active, so that the page can find the failed question just by the key in
  // its address.
  useChatStore.getState().beginThread();
  open(unsentThreadPath(key), true);
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect.element(page.getByTestId('address')).toHaveTextContent(/^\/chat\/.+/);
});

/**
 * `answers` is the number of answers in the whole thread, so it is 1 after the first question and
 * 2 after the second. The button “Send” is back once the answer has ended, and until then the next
 * step would come too early.
 */
async function askNext(question: string, answers: number): Promise<void> {
  await field.fill(question);
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => page.getByText('Sources (').elements()).toHaveLength(answers);
  await expect.element(page.getByRole('button', { name: 'Send', exact: true })).toBeVisible();
}

/**
 * Leaves the thread and returns to it, without changing its content.
 */
async function visitAnotherThread(): Promise<void> {
  await page.getByRole('button', { name: /^Spring and neap tides/ }).click();
  await page.getByRole('button', { name: /^Who carries/ }).click();
}

// Each row holds a description, what happens between the two attempts, and the expected number of
// different keys. A repeated key marks the same save, while a further question changes the thread
// and so calls for a new key.
test.each([
  ['the same key after a visit to another thread', visitAnotherThread, 1],
  ['a new key after another question', () => askNext('Who lends tools?', 2), 2],
])('retries a failed “Save as note” with %s', async (_, meanwhile, notes) => {
  open('/chat', false);
  const save = page.getByRole('button', { name: 'Save as note' });
  await askNext('Who carries the lathe?', 1);
  const call = 'POST /profile/chat/sessions/*:create-moment';
  // Fails the first attempt. The second one has no script and succeeds.
  await service.script(call, { status: 500 });
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  // On a phone, the notification covers the list of threads.
  const notices = page.getByRole('region', { name: 'Notifications' });
  await notices.getByRole('button', { name: 'Close' }).click();

  await meanwhile();
  await save.click();
  // The field disappears when the page leaves the chat, which shows that the second save has
  // worked.
  await expect.element(field).not.toBeInTheDocument();
  const keys = (await service.requests())
    .filter(({ path }) => path.endsWith(':create-moment'))
    .map(({ body }) => (body as { idempotency: { key: string } }).idempotency.key);
  // Checked before the set, as a single request would also give one distinct key. Two keys `a, a`
  // make a set of size 1, and `a, b` one of size 2.
  expect(keys).toHaveLength(2);
  expect(new Set(keys).size).toBe(notes);
});

// The upload has to fail while the other thread is on screen, so its answer is held back until the
// test has looked at both threads.
test('keeps a question and its file if the upload fails while another thread is shown', async () => {
  open('/chat', false);
  const [here, there] = [/^Spring and neap tides/, /^Before the socket/].map((name) =>
    page.getByRole('button', { name }),
  );
  await here!.click();
  await field.fill('Who drew this?');
  pastePlan();
  await expect.element(page.getByRole('button', { name: 'Remove “plan.gif”' })).toBeVisible();
  const upload = 'POST /moment-assets/uploads:initiate';
  await service.script(upload, { status: 400, held: true });
  await userEvent.keyboard('{Enter}');
  // Waits until the upload has really begun. Switching earlier would test a draft and not a
  // question on its way.
  await expect
    .poll(async () => (await service.requests()).map(({ call }) => call))
    .toContain(upload);
  await there!.click();
  // The other thread must not inherit the question.
  await expect.element(field).toHaveValue('');
  await here!.click();
  await expect.element(field).toHaveValue('Who drew this?');
  await service.release();
  await expect.element(page.getByRole('alert')).toBeVisible();
  // The same question is sent again without pasting the file a second time, so the file must have
  // survived the failure.
  await page.getByRole('button', { name: 'Send', exact: true }).click();
  await expect.element(field).toHaveValue('');
  await expect.element(page.getByText('plan.gif')).toBeVisible();
});

test('adds the project to the URL of its thread, and keeps the message in the URL', async () => {
  const { project_id: projectId } = await projectApi.createProject({
    name: 'Boathouse',
    description: '',
  });
  // Creates the thread through the store, which gives the service a thread that belongs to the
  // project.
  useChatStore.getState().beginThread(projectId);
  await useChatStore.getState().ask('Who steers?');
  const { threadId } = activeThread(useChatStore.getState());
  // Begins a new session, so that the page opens the link as it would after a fresh sign-in.
  resetSession();
  storeTokens(await service.signIn());
  // The address lacks the project on purpose, and the query must survive when the page replaces
  // it.
  open(`/chat/${threadId}?message=x`, true);
  const address = page.getByTestId('address');
  await expect.element(address).toHaveTextContent(`/projects/${projectId}/threads/${threadId}`);
  await expect.element(page.getByTestId('query')).toHaveTextContent('?message=x');
  await expect.element(page.getByRole('paragraph').getByText('Who steers?')).toBeVisible();
});

test('without a sidebar, keeps the URL of the chat after the first answer', async () => {
  open('/chat', false);
  await askNext('Who carries the lathe?', 1);
  // The thread has its id by now, so the page could have put it into the address.
  expect(activeThread(useChatStore.getState()).threadId).toBeDefined();
  // Compares the whole text, because `toHaveTextContent` with a string would also accept `/chat/`
  // followed by an id.
  expect(page.getByTestId('address').element().textContent).toBe('/chat');
});

test('replaces the URL of a deleted thread, and does not open a thread of a project', async () => {
  open('/chat', false);
  const thread = page.getByRole('button', { name: /^Spring and neap tides/ });
  await thread.click();
  await expect.element(page.getByTestId('address')).toHaveTextContent(/^\/chat\/./);
  // Remembered to prove below that the address has changed.
  const before = page.getByTestId('address').element().textContent;
  // Puts a thread of a project at the head of the list, where a careless choice of the next thread
  // would find it. The last assertion rejects its address, which starts with `/projects`.
  const ofProject = { ...newChatThread('mill'), threadId: 'wheel' };
  useChatStore.setState(({ threads }) => ({ threads: [ofProject, ...threads] }));
  // The delete button follows the thread's button in its row. The DOM's own `click` works although
  // the button may be invisible without hovering.
  (thread.element().nextElementSibling as HTMLElement).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect.element(page.getByTestId('address')).not.toHaveTextContent(before);
  expect(page.getByTestId('address').element().textContent).toMatch(/^\/chat/);
});

test('goes to the project page if the project was deleted while the user was away', async () => {
  const { project_id: id } = await projectApi.createProject({ name: 'Harbour', description: '' });
  open(`/projects/${id}/threads`, true);
  // Waits until the project is on screen, so that it is deleted after loading and not before.
  await expect.element(page.getByRole('heading', { name: 'Start in “Harbour”' })).toBeVisible();
  await projectApi.deleteProject(id);
  // Triggers the reload in `ThreadProjectMenu`. There is no draft, so the failure may lead to the
  // project's page.
  comeBackLater();
  await expect.element(page.getByTestId('address')).toHaveTextContent(`/projects/${id}/overview`);
});

test('updates the name of a project while the user has a draft', async () => {
  const { project_id: id } = await projectApi.createProject({ name: 'Fair', description: '' });
  open(`/projects/${id}/threads`, true);
  // The draft makes `isWriting` true, so the reload takes the branch that never navigates. The new
  // name must arrive all the same.
  await field.fill('Who pays for the stage?');
  await projectApi.updateProject(id, { name: 'Fair 2027' });
  comeBackLater();
  await expect.element(page.getByRole('heading', { name: 'Start in “Fair 2027”' })).toBeVisible();
});

test('keeps a question in a deleted project and shows why it failed', async () => {
  const { project_id: id } = await projectApi.createProject({ name: 'Regatta', description: '' });
  open(`/projects/${id}/threads`, true);
  await field.fill('Who steers?');
  // The page isn't told about the deletion. It learns of it from the failed question, which must
  // stay readable beside the reason.
  await projectApi.deleteProject(id);
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByText('This project no longer exists')).toBeVisible();
  await expect.element(page.getByText('Who steers?').first()).toBeVisible();
});

test('opens another thread after the current one was deleted on another device', async () => {
  const { items } = await chatSessionsApi.listChatSessions();
  const other = items.find(({ title }) => title === 'Before the socket is tested')!;
  // Picks a personal thread other than `other`, because a project's thread would get an address
  // outside `/chat`.
  const gone = items.find((thread) => !thread.project_id && thread !== other)!.session_id;
  open(`/chat/${gone}`, true, other.session_id);
  await expect.element(field).toBeVisible();
  // Deletes through the API and past the store, as another device would.
  await chatSessionsApi.deleteChatSession(gone);
  comeBackLater();
  const address = page.getByTestId('address');
  // The pattern is anchored, so an address that still names the deleted thread doesn't match.
  await expect.element(address).toHaveTextContent(/^\/chat$/);
  await page.getByRole('link', { name: 'Other' }).click();
  await expect.element(page.getByText('What does the electrician do?')).toBeVisible();
  await expect.element(address).toHaveTextContent(`/chat/${other.session_id}`);
});

// Unlike the test before, the user has begun to write. The messages must go, but the text has to
// move on to the empty thread at `/chat`.
test('says that the open thread was deleted on another device, and keeps the draft', async () => {
  const { items } = await chatSessionsApi.listChatSessions();
  const { session_id: id } = items.find(({ title }) => title === 'Before the socket is tested')!;
  open(`/chat/${id}`, true);
  await expect.element(page.getByText('What does the electrician do?')).toBeVisible();
  await field.fill('And what does');
  await chatSessionsApi.deleteChatSession(id);
  comeBackLater();
  await expect.element(page.getByText('This thread was deleted elsewhere')).toBeVisible();
  await expect.element(page.getByText('What does the electrician do?')).not.toBeInTheDocument();
  await expect.element(page.getByTestId('address')).toHaveTextContent(/^\/chat$/);
  await expect.element(field).toHaveValue('And what does');
});

// The service never created this thread. Deleting it must work all the same, so the menu offers it
// as soon as the thread isn't busy.
test('shows an empty thread after a failed first question is deleted', async () => {
  open('/chat', true);
  await service.script('POST /profile/chat:stream', { status: 400 });
  await field.fill('Who carries the lathe?');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('button', { name: 'Retry' })).toBeVisible();
  await page.getByRole('button', { name: 'Thread actions' }).click();
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect.element(page.getByText('What shall we work on?')).toBeVisible();
});

// A file alone isn't enough to send. The button gets its full opacity when text is added.
test('dims the send button while a file is attached without any text', async () => {
  open('/chat', true);
  const send = page.getByRole('button', { name: 'Send', exact: true });
  await expect.element(field).toBeVisible();
  pastePlan();
  await expect.element(page.getByRole('button', { name: 'Remove “plan.gif”' })).toBeVisible();
  await expect.element(send).toHaveStyle({ opacity: '0.45' });
  await field.fill('Who drew this?');
  await expect.element(send).toHaveStyle({ opacity: '1' });
});

test('sends a task without the files that are attached in another thread', async () => {
  open('/chat', true);
  // Asks a question first, so that the file is attached in a thread that already has messages.
  await field.fill('Who carries the lathe?');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByText('Sources (')).toBeVisible();
  // Waits for the end of the answer, so that the task isn't held up by a busy thread.
  await expect.element(page.getByRole('button', { name: 'Send', exact: true })).toBeVisible();
  pastePlan();
  await expect.element(page.getByRole('button', { name: 'Remove “plan.gif”' })).toBeVisible();
  await page.getByRole('link', { name: 'Task' }).click();
  await expect.element(page.getByRole('paragraph').getByText('Sum up my week')).toBeVisible();
  const calls = (await service.requests()).map(({ call }) => call);
  // A call for an upload would mean that the task had taken the file along.
  expect(calls).not.toContain('POST /moment-assets/uploads:initiate');
});

// Here the current thread has no messages, just a draft, so it would be tempting to reuse it for
// the task.
test('sends a task in a new thread, without the text and files of the current draft', async () => {
  open('/chat', true);
  await expect.element(field).toBeVisible();
  // Keeps the key, because the active thread is a different one after the click.
  const shown = activeThread(useChatStore.getState());
  await field.fill('Who drew this?');
  pastePlan();
  await expect.element(page.getByRole('button', { name: 'Remove “plan.gif”' })).toBeVisible();
  await page.getByRole('link', { name: 'Task' }).click();
  await expect.element(page.getByRole('paragraph').getByText('Sum up my week')).toBeVisible();
  const { threads } = useChatStore.getState();
  // The draft must remain in its own thread, which the task has left behind.
  expect(threads.find(({ key }) => key === shown.key)!.draft.text).toBe('Who drew this?');
  expect(activeThread(useChatStore.getState()).key).not.toBe(shown.key);
  const calls = (await service.requests()).map(({ call }) => call);
  expect(calls).not.toContain('POST /moment-assets/uploads:initiate');
});

test('opens a new thread even while the first question of the current one is being sent', async () => {
  open('/chat', true);
  // Holds the answer back, so that the thread has no id yet when the user leaves it.
  await service.hold('POST /profile/chat:stream');
  await field.fill('When are the tides highest?');
  await userEvent.keyboard('{Enter}');
  const question = page.getByRole('paragraph').getByText('When are the tides highest?');
  await expect.element(question).toBeVisible();
  // Taken before the click, since the thread can't be found as the active one afterwards.
  const asked = activeThread(useChatStore.getState());
  await page.getByRole('link', { name: 'New' }).click();
  await expect.element(question).not.toBeInTheDocument();
  await service.release();
  const inStore = () => useChatStore.getState().threads.find(({ key }) => key === asked.key);
  // Waits until the thread has its id. Just then a late change of address could pull the user
  // back, which the last two checks rule out.
  await expect.poll(() => inStore()!.threadId).toBeDefined();
  await expect.element(question).not.toBeInTheDocument();
  await expect.element(page.getByTestId('address')).toHaveTextContent(/^\/chat$/);
});

test('shows a first question after Back with the recording for it, even if the answer has arrived on another page', async () => {
  open('/chat', true);
  await service.hold('POST /profile/chat:stream');
  await field.fill('When are the tides highest?');
  await userEvent.keyboard('{Enter}');
  const question = page.getByRole('paragraph').getByText('When are the tides highest?');
  await expect.element(question).toBeVisible();
  await page.getByRole('link', { name: 'Timeline' }).click();
  await service.release();
  // The thread stays active while the timeline is shown, so its id can arrive there without the
  // chat page.
  await expect.poll(() => activeThread(useChatStore.getState()).threadId).toBeDefined();
  // The user comes back from a recording.
  const meeting = { kind: 'recording', key: 'talk' } as const;
  // The recording is noted for the path `/chat`, yet the thread has an id by now and its address
  // changes on return. The recording must still end up with the thread's key.
  useWorkspaceMeetingStore.setState({ pending: { meeting, pathname: '/chat' } });
  await page.getByRole('button', { name: 'Go back' }).click();
  await expect.element(question).toBeVisible();
  await expect.element(page.getByTestId('address')).toHaveTextContent(/^\/chat\/./);
  const { key } = activeThread(useChatStore.getState());
  expect(useWorkspaceMeetingStore.getState().meetingsByThread[key]).toEqual(meeting);
});

test('keeps showing a task if the service creates its thread at once', async () => {
  open('/chat', true);
  await expect.element(field).toBeVisible();
  // Gives the thread an id as soon as its question is being answered. Setting the state calls this
  // listener again, but then the thread has an id, so nothing is found and the chain ends.
  const nameAtOnce = useChatStore.subscribe(({ threads }) => {
    const asked = threads.find((thread) => isAnswering(thread) && !thread.threadId);
    if (!asked) return;
    const named = { ...asked, threadId: 'week' };
    useChatStore.setState({ threads: threads.map((each) => (each === asked ? named : each)) });
  });
  // `subscribe` returns the function that unsubscribes, so the listener doesn't reach into later
  // tests.
  onTestFinished(nameAtOnce);
  // Without this, the service's own answer could name the thread as well.
  await service.hold('POST /profile/chat:stream');
  await page.getByRole('link', { name: 'Task' }).click();
  await expect.element(page.getByTestId('address')).toHaveTextContent('/chat/week');
  await expect.element(page.getByRole('paragraph').getByText('Sum up my week')).toBeVisible();
  await service.release();
});

test('focuses the text field after a click on “Send”, but takes no focus from a dialog when the answer ends', async () => {
  await page.viewport(1024, 768);
  open('/chat', true);
  await field.fill('What is open?');
  await service.hold('POST /profile/chat:stream');
  await page.getByRole('button', { name: 'Send', exact: true }).click();
  await expect.element(field).toHaveValue('');
  await expect.element(field).toHaveFocus();
  // Typed while the answer is held back. The text must still be there at the end.
  await userEvent.keyboard('And');

  // Stands outside the chat's tree, so that the chat can notice it just by the focus and the role.
  const dialog = document.createElement('div');
  dialog.role = 'dialog';
  const name = dialog.appendChild(document.createElement('input'));
  document.body.append(dialog);
  onTestFinished(() => dialog.remove());
  name.focus();
  await service.release();
  await expect.element(page.getByRole('button', { name: 'Send', exact: true })).toBeEnabled();
  // The focus would move some frames later, so wait.
  await new Promise((resolve) => setTimeout(resolve, 200));
  // Goes wherever the focus is. The two checks below would show “Grace” in the message if the chat
  // had taken it.
  await userEvent.keyboard('Grace');
  expect(name.value).toBe('Grace');
  await expect.element(field).toHaveValue('And');
});

test('without a sidebar, shows the name and the menu of the project', async () => {
  // The service has this project from the start, so the test doesn't create it.
  open('/projects/sample-tool-library/threads', false);
  await expect.element(page.getByRole('heading', { name: 'Tool library' })).toBeVisible();
  await page.getByRole('button', { name: 'Project menu' }).click();
  await page.getByRole('menuitem', { name: 'Members' }).click();
  await expect
    .element(page.getByTestId('address'))
    .toHaveTextContent('/projects/sample-tool-library/members');
});
