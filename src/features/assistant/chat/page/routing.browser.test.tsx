import { service } from '#base/testing/service.ts';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Link, MemoryRouter, Route, Routes, useLocation } from 'react-router';
import { comeBackLater } from '#base/testing/comeBackLater.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { useAssistantCapabilityStore } from '#features/account/capabilities/capabilityStore.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { projectApi } from '#features/projects/api.ts';
import { createAssistantTaskState } from '#routing/assistantTask.ts';
import { unsentThreadPath } from '#routing/threadRoute.ts';
import { firstTexts } from '#i18n/languages.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { FrameContext } from '#ui/page/frameContext.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import ChatThreadPage from '../ChatThreadPage.tsx';
import { chatSessionsApi } from '../api.ts';
import { useChatStore } from '../chatStore.ts';
import { newChatThread } from '../threads/thread.ts';
import { isAnswering } from '../threads/thread.ts';
import { activeThread } from '../threads/threadLists.ts';

const field = page.getByRole('textbox', { name: 'Message to the assistant' });
const failure = page.getByText('This content doesn’t exist or was deleted');

beforeEach(async () => {
  await firstTexts;
  await service.reset();
  // What an earlier test has left unsent.
  localStorage.clear();
  sessionStorage.clear();
  resetSession();
  storeTokens(await service.signIn());
});

const Address = () => <output data-testid="address">{useLocation().pathname}</output>;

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
              <Route path="/projects/:projectId/threads" element={<ChatThreadPage />} />
              <Route path="*" element={null} />
            </Routes>
          </div>
        </ToastProvider>
      </FrameContext>
    </MemoryRouter>,
  );
}

function pastePlan(): void {
  const plan = new DataTransfer();
  plan.items.add(new File(['GIF89a'], 'plan.gif', { type: 'image/gif' }));
  const paste = new ClipboardEvent('paste', { clipboardData: plan, bubbles: true });
  field.element().dispatchEvent(paste);
}

test('a task from long ago waits in the field until it is sent', async () => {
  open('/timeline', true);
  const now = Date.now();
  vi.useFakeTimers({ toFake: ['Date'], now: now + 2 * 60_000 });
  onTestFinished(() => void vi.useRealTimers());
  await page.getByRole('link', { name: 'Task' }).click();
  await expect.element(field).toHaveValue('Sum up my week');
  expect((await service.requests()).map(({ call }) => call)).not.toContain(
    'POST /profile/chat:stream',
  );
});

test('what to begin with waits until it is known whether there are recordings, or that it cannot be', async () => {
  await service.script('GET /moments', { status: 400, held: true });
  open('/chat', true);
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

test('a thread that cannot be opened stands in the way of no other', async () => {
  open('/chat/gone', false);
  await expect.element(failure).toBeVisible();
  await page.getByRole('button', { name: 'New thread' }).click();
  await expect.element(field).toBeVisible();
  await expect.element(failure).not.toBeInTheDocument();

  open('/chat/gone', false);
  await page.getByRole('button', { name: /^Spring and neap tides/ }).click();
  await expect.element(field).toBeVisible();
});

test('a first question that could not be sent is still there when the user comes back', async () => {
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

test('a first question that could not be sent has an address of its own until it is', async () => {
  await service.script('POST /profile/chat:stream', { status: 400 });
  await useChatStore.getState().ask('Is there a ferry tonight?');
  const { key } = useChatStore.getState().threads[0]!;
  useChatStore.getState().beginThread();
  open(unsentThreadPath(key), true);
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect.element(page.getByTestId('address')).toHaveTextContent(/^\/chat\/.+/);
});

async function askNext(question: string, answers: number): Promise<void> {
  await field.fill(question);
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => page.getByText('Sources (').elements()).toHaveLength(answers);
  await expect.element(page.getByRole('button', { name: 'Send', exact: true })).toBeVisible();
}

async function lookAtAnother(): Promise<void> {
  await page.getByRole('button', { name: /^Spring and neap tides/ }).click();
  await page.getByRole('button', { name: /^Who carries/ }).click();
}

test.each([
  ['once, also after a look at another', lookAtAnother, 1],
  ['anew with what was said since', () => askNext('Who lends tools?', 2), 2],
])('a thread whose saving failed is saved %s', async (_, meanwhile, notes) => {
  open('/chat', false);
  const save = page.getByRole('button', { name: 'Save as note' });
  await askNext('Who carries the lathe?', 1);
  const call = 'POST /profile/chat/sessions/*:create-moment';
  await service.script(call, { status: 500 });
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  // On a phone it lies over the list.
  const notices = page.getByRole('region', { name: 'Notifications' });
  await notices.getByRole('button', { name: 'Close' }).click();

  await meanwhile();
  await save.click();
  await expect.element(field).not.toBeInTheDocument();
  const keys = (await service.requests())
    .filter(({ path }) => path.endsWith(':create-moment'))
    .map(({ body }) => (body as { idempotency: { key: string } }).idempotency.key);
  expect(keys).toHaveLength(2);
  expect(new Set(keys).size).toBe(notes);
});

test('a question whose file did not arrive waits with it, also after a look at another thread', async () => {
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
  await expect
    .poll(async () => (await service.requests()).map(({ call }) => call))
    .toContain(upload);
  await there!.click();
  await expect.element(field).toHaveValue('');
  await here!.click();
  await expect.element(field).toHaveValue('Who drew this?');
  await service.release();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await page.getByRole('button', { name: 'Send', exact: true }).click();
  await expect.element(field).toHaveValue('');
  await expect.element(page.getByText('plan.gif')).toBeVisible();
});

test('a deleted thread leaves no address behind, and leads into no project', async () => {
  open('/chat', false);
  const thread = page.getByRole('button', { name: /^Spring and neap tides/ });
  await thread.click();
  await expect.element(page.getByTestId('address')).toHaveTextContent(/^\/chat\/./);
  const before = page.getByTestId('address').element().textContent;
  const ofProject = { ...newChatThread('mill'), threadId: 'wheel' };
  useChatStore.setState(({ threads }) => ({ threads: [ofProject, ...threads] }));
  (thread.element().nextElementSibling as HTMLElement).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect.element(page.getByTestId('address')).not.toHaveTextContent(before);
  expect(page.getByTestId('address').element().textContent).toMatch(/^\/chat/);
});

test('whoever comes back to a project that is gone is told so', async () => {
  const { project_id: id } = await projectApi.createProject({ name: 'Harbour', description: '' });
  open(`/projects/${id}/threads`, true);
  await expect.element(page.getByRole('heading', { name: 'Start in “Harbour”' })).toBeVisible();
  await projectApi.deleteProject(id);
  comeBackLater();
  await expect.element(page.getByTestId('address')).toHaveTextContent(`/projects/${id}/overview`);
});

test('whoever writes in a project sees what it is called by now', async () => {
  const { project_id: id } = await projectApi.createProject({ name: 'Fair', description: '' });
  open(`/projects/${id}/threads`, true);
  await field.fill('Who pays for the stage?');
  await projectApi.updateProject(id, { name: 'Fair 2027' });
  comeBackLater();
  await expect.element(page.getByRole('heading', { name: 'Start in “Fair 2027”' })).toBeVisible();
});

test('a question in a project that is gone meanwhile stays, and says why it was not answered', async () => {
  const { project_id: id } = await projectApi.createProject({ name: 'Regatta', description: '' });
  open(`/projects/${id}/threads`, true);
  await field.fill('Who steers?');
  await projectApi.deleteProject(id);
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByText('This project no longer exists')).toBeVisible();
  await expect.element(page.getByText('Who steers?').first()).toBeVisible();
});

test('a thread that another device has deleted gives way to a new one, with the question that came too late', async () => {
  open('/chat', true);
  const address = page.getByTestId('address');
  const answered = page.getByText('Sources (');
  await field.fill('Who carries the lathe?');
  await userEvent.keyboard('{Enter}');
  await expect.element(answered).toBeVisible();
  await expect.element(address).toHaveTextContent(/^\/chat\/./);
  const { threads, activeKey } = useChatStore.getState();
  await chatSessionsApi.deleteChatSession(threads.find(({ key }) => key === activeKey)!.threadId!);

  await field.fill('Who speaks about tides?');
  await userEvent.keyboard('{Enter}');
  const retry = page.getByRole('button', { name: 'Retry' });
  await expect.element(retry).toBeVisible();
  await expect.element(address).toHaveTextContent(/^\/chat$/);
  await retry.click();
  await expect.element(answered).toBeVisible();
  await expect.element(address).toHaveTextContent(/^\/chat\/./);
});

test('whoever is led away from a thread that another device has deleted can open the next one', async () => {
  const { items } = await chatSessionsApi.listChatSessions();
  const other = items.find(({ title }) => title === 'Before the socket is tested')!;
  const gone = items.find((thread) => !thread.project_id && thread !== other)!.session_id;
  open(`/chat/${gone}`, true, other.session_id);
  await expect.element(field).toBeVisible();
  await chatSessionsApi.deleteChatSession(gone);
  await field.fill('Who speaks about tides?');
  await userEvent.keyboard('{Enter}');
  const address = page.getByTestId('address');
  await expect.element(address).toHaveTextContent(/^\/chat$/);
  await page.getByRole('link', { name: 'Other' }).click();
  await expect.element(page.getByText('What does the electrician do?')).toBeVisible();
  await expect.element(address).toHaveTextContent(`/chat/${other.session_id}`);
});

test('a thread that is deleted elsewhere says so while it is open, and leaves what is being written', async () => {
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

test('a first question that is deleted leaves room for another', async () => {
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

test('with nothing but a file, the button to send looks as if there were nothing', async () => {
  open('/chat', true);
  const send = page.getByRole('button', { name: 'Send', exact: true });
  await expect.element(field).toBeVisible();
  pastePlan();
  await expect.element(page.getByRole('button', { name: 'Remove “plan.gif”' })).toBeVisible();
  await expect.element(send).toHaveStyle({ opacity: '0.45' });
  await field.fill('Who drew this?');
  await expect.element(send).toHaveStyle({ opacity: '1' });
});

test('a task takes along no file that was added in another thread', async () => {
  open('/chat', true);
  await field.fill('Who carries the lathe?');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByText('Sources (')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Send', exact: true })).toBeVisible();
  pastePlan();
  await expect.element(page.getByRole('button', { name: 'Remove “plan.gif”' })).toBeVisible();
  await page.getByRole('link', { name: 'Task' }).click();
  await expect.element(page.getByRole('paragraph').getByText('Sum up my week')).toBeVisible();
  const calls = (await service.requests()).map(({ call }) => call);
  expect(calls).not.toContain('POST /moment-assets/uploads:initiate');
});

test('a task takes neither the words nor the files of a question that is being written', async () => {
  open('/chat', true);
  await expect.element(field).toBeVisible();
  const shown = activeThread(useChatStore.getState());
  await field.fill('Who drew this?');
  pastePlan();
  await expect.element(page.getByRole('button', { name: 'Remove “plan.gif”' })).toBeVisible();
  await page.getByRole('link', { name: 'Task' }).click();
  await expect.element(page.getByRole('paragraph').getByText('Sum up my week')).toBeVisible();
  const { threads } = useChatStore.getState();
  expect(threads.find(({ key }) => key === shown.key)!.next.text).toBe('Who drew this?');
  expect(activeThread(useChatStore.getState()).key).not.toBe(shown.key);
  const calls = (await service.requests()).map(({ call }) => call);
  expect(calls).not.toContain('POST /moment-assets/uploads:initiate');
});

test('who wants a new thread gets one, however soon after the first question', async () => {
  open('/chat', true);
  await service.hold('POST /profile/chat:stream');
  await field.fill('When are the tides highest?');
  await userEvent.keyboard('{Enter}');
  const question = page.getByRole('paragraph').getByText('When are the tides highest?');
  await expect.element(question).toBeVisible();
  const asked = activeThread(useChatStore.getState());
  await page.getByRole('link', { name: 'New' }).click();
  await expect.element(question).not.toBeInTheDocument();
  await service.release();
  const inStore = () => useChatStore.getState().threads.find(({ key }) => key === asked.key);
  await expect.poll(() => inStore()!.threadId).toBeDefined();
  await expect.element(question).not.toBeInTheDocument();
  await expect.element(page.getByTestId('address')).toHaveTextContent(/^\/chat$/);
});

test('a task stays in view, however soon the service has a thread for it', async () => {
  open('/chat', true);
  await expect.element(field).toBeVisible();
  const nameAtOnce = useChatStore.subscribe(({ threads }) => {
    const asked = threads.find((thread) => isAnswering(thread) && !thread.threadId);
    if (!asked) return;
    const named = { ...asked, threadId: 'week' };
    useChatStore.setState({ threads: threads.map((each) => (each === asked ? named : each)) });
  });
  onTestFinished(nameAtOnce);
  await service.hold('POST /profile/chat:stream');
  await page.getByRole('link', { name: 'Task' }).click();
  await expect.element(page.getByTestId('address')).toHaveTextContent('/chat/week');
  await expect.element(page.getByRole('paragraph').getByText('Sum up my week')).toBeVisible();
  await service.release();
});

test('whoever writes on after a click on Send writes the next message, and no answer takes them out of a dialog', async () => {
  await page.viewport(1024, 768);
  open('/chat', true);
  await field.fill('What is open?');
  await service.hold('POST /profile/chat:stream');
  await page.getByRole('button', { name: 'Send', exact: true }).click();
  await expect.element(field).toHaveValue('');
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard('And');

  const dialog = document.createElement('div');
  dialog.role = 'dialog';
  const name = dialog.appendChild(document.createElement('input'));
  document.body.append(dialog);
  onTestFinished(() => dialog.remove());
  name.focus();
  await service.release();
  await expect.element(page.getByRole('button', { name: 'Send', exact: true })).toBeEnabled();
  // The focus moves some frames later.
  await new Promise((resolve) => setTimeout(resolve, 200));
  await userEvent.keyboard('Grace');
  expect(name.value).toBe('Grace');
  await expect.element(field).toHaveValue('And');
});

test('without a sidebar, the chat of a project names it and leads to all that is in it', async () => {
  open('/projects/sample-tool-library/threads', false);
  await expect.element(page.getByRole('heading', { name: 'Tool library' })).toBeVisible();
  await page.getByRole('button', { name: 'Project menu' }).click();
  await page.getByRole('menuitem', { name: 'Members' }).click();
  await expect
    .element(page.getByTestId('address'))
    .toHaveTextContent('/projects/sample-tool-library/members');
});
