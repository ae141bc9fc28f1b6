/*
 * Runs the dialogs and suggestions of a moment's page in a real browser against a test service.
 * The setup signs in once and fetches a moment that the tests share, then resets the service and
 * the toast mock before each test. A test scripts or holds responses first, renders a component
 * with `open`, acts as the user and then checks the page, the toasts, the router or the requests
 * received. Responses have to be scripted before rendering where a component loads its data on
 * mount.
 */
import { service } from '#base/testing/service.ts';
import type { ReactNode } from 'react';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { emptyView } from '#transport/calls/pagedList.ts';
import { usePersonalizationStore } from '#features/personal/store/personalizationStore.ts';
import { suggestionViewKey } from '#features/personal/store/suggestionViews.ts';
import { testSuggestion } from '#features/personal/suggestions/testSuggestion.ts';
import { useProjectStore } from '#features/projects/projectStore.ts';
import { knowledgeFoldersApi } from '#features/knowledge/api.ts';
import { KnowledgePlacement } from '#features/knowledge/KnowledgePlacement.tsx';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { type ShowToast, ToastContext } from '#ui/toast/useToast.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { Moment } from '#models/moments/moment.ts';
import { AddToProjectSheet } from './header/AddToProjectSheet.tsx';
import { AssistantNextStep } from './AssistantNextStep.tsx';
import { MomentSuggestions } from './MomentSuggestions.tsx';
import { SelectionSharePopup } from './selection/SelectionSharePopup.tsx';

/**
 * Assigned once in `beforeAll` and shared, so tests that need a moment in a certain state create
 * their own.
 */
let moment: Moment;
/**
 * Stands in for the toast function and returns a function, as the type demands. Tests read
 * messages and actions from its recorded calls.
 */
const shown = vi.fn<ShowToast>(() => () => {});

// The tokens must be stored before the first API call. The first listed moment has to exist,
// because the assertion hides an empty list.
beforeAll(async () => {
  storeTokens(await service.signIn());
  moment = (await momentsApi.listMoments()).moments[0]!;
});
// `mockClear` forgets the calls but keeps the implementation, so call counts start at zero in each
// test.
beforeEach(async () => {
  await service.reset();
  shown.mockClear();
});

/**
 * Renders the element with what it takes from its surroundings: the toast context and a router.
 * The path `*` matches every location, so the element stays rendered after it navigates, and the
 * test can read the new location from the returned router.
 */
function open(element: ReactNode) {
  const router = createMemoryRouter([{ path: '*', element }]);
  renderElement(
    <ToastContext value={shown}>
      <RouterProvider router={router} />
    </ToastContext>,
  );
  return router;
}

/**
 * Compares only the start of a call, so longer paths below the given one count as well.
 */
const requestsTo = async (call: string) =>
  (await service.requests()).filter((request) => request.call.startsWith(call));

// Covers three steps of one sheet: it can't be closed while linking, it closes once on success,
// and a second click on the same project reports that nothing was added.
test('the project sheet stays open until the moment has been added to the project', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Tea' });
  const close = vi.fn<() => void>();
  const router = open(<AddToProjectSheet open momentId={id} onClose={close} />);
  const project = page.getByRole('button', { name: 'Tool library' });
  // Keeps the link request pending, so that Escape is pressed while the sheet is saving. Without
  // the hold, the request could finish first and the check would prove nothing.
  await service.hold('POST /projects/sample-tool-library/moments:link');
  await project.click();
  await userEvent.keyboard('{Escape}');
  expect(close).not.toHaveBeenCalled();
  await service.release();
  await expect.poll(() => close).toHaveBeenCalledOnce();
  expect(shown).toHaveBeenLastCalledWith('Added to Tool library', 'success', expect.anything());

  // `close` is a mock that doesn't change the `open` prop, so the sheet is still there for a
  // second click.
  await project.click();
  await expect.poll(() => shown).toHaveBeenCalledTimes(2);
  const [message, , options] = shown.mock.lastCall!;
  expect(message).toBe('Already in Tool library');
  // Calls the toast's action directly, because the mock renders no button. The router must then be
  // at the project's page.
  options!.action!.onClick();
  expect(router.state.location.pathname).toBe('/projects/sample-tool-library/meetings');
});

test("marks a colleague's project that has the same name as the user's own project", async () => {
  // The two projects differ only in id and role, so the role must decide which row gets the badge.
  const projects = [1, 2].map((role) => ({ projectId: `p${role}`, name: 'Board', role }));
  await service.script('GET /projects', { status: 200, body: { projects } });
  resetSession();
  open(<AddToProjectSheet open momentId={moment.id} onClose={() => {}} />);
  // `exact` is needed here, since "Board" is also part of the other button's name.
  await expect.element(page.getByRole('button', { name: 'Board', exact: true })).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Board Shared: Can edit' })).toBeVisible();
});

// The empty list opens the form for a new project. A later list with a project must not close it
// again.
test('a user without projects can create a project for the moment, even if another project appears while they type', async () => {
  await service.script('GET /projects', { status: 200, body: { projects: [] } });
  resetSession();
  const close = vi.fn<() => void>();
  open(<AddToProjectSheet open momentId={moment.id} onClose={close} />);
  // The timestamp makes the name differ between runs.
  const name = `Harbour ${Date.now()}`;
  await page.getByRole('textbox', { name: 'Name' }).fill(name);
  // Loads the list again while the name is already typed. Waiting for "Tool library" below makes
  // sure the new list is on the page before the form is submitted.
  await useProjectStore.getState().loadProjects('all');
  await expect.element(page.getByRole('button', { name: 'Tool library' })).toBeVisible();
  await page.getByRole('button', { name: 'Create', exact: true }).click();
  await expect.poll(() => close).toHaveBeenCalled();
  expect(shown).toHaveBeenLastCalledWith(`Added to ${name}`, 'success', expect.anything());
});

test("files a moment in a new folder, and doesn't create a second folder with the same name", async () => {
  // Rejects the first save only. Later calls return undefined, which counts as success when
  // awaited.
  const save = vi.fn<() => Promise<void>>().mockRejectedValueOnce(new Error('lost'));
  open(<KnowledgePlacement moment={moment} onClose={() => {}} onSave={save} />);
  const search = page.getByRole('searchbox', { name: 'Search folders' });
  const create = page.getByRole('button', { name: 'New folder' });
  const submit = page.getByRole('button', { name: 'Create', exact: true });
  // The second name differs from the first in case and a trailing space. Both rounds must end at
  // the folder "Harbour".
  for (const name of ['Harbour', 'HARBOUR ']) {
    await search.fill(name);
    await create.click();
    await submit.click();
    await expect.element(page.getByText('Goes to: Harbour')).toBeVisible();
  }
  // The form was submitted twice, but only the first round may create a folder.
  expect(await requestsTo('POST /knowledge/folders')).toHaveLength(1);

  const file = page.getByRole('button', { name: 'Add to knowledge' });
  // The first click meets the rejected save and must show an alert. The second one succeeds, and
  // the alert has to go away.
  await file.click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('couldn’t be saved');
  await file.click();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  // The id comes from the service, so only its type is checked.
  const folder = { folder_id: expect.any(Number), folder_name: 'Harbour', tags: [] };
  expect(save).toHaveBeenLastCalledWith(moment.title, folder);
});

// An outdated copy of a moment must not overwrite a newer choice of folder.
test('keeps the folder that another device has chosen, unless the user chooses another folder', async () => {
  const unfiled = await momentsApi.createMoment({ title: 'Shoals' });
  const [library] = await knowledgeFoldersApi.listKnowledgeFolders();
  // Changes the moment on the service only. The object `unfiled` was returned earlier and still
  // has no folder, as on a device that hasn't heard of the change.
  await momentsApi.updateMoment(unfiled.id, { knowledge: { folder_id: library!.id } });
  const save = vi.fn<() => Promise<void>>(async () => {});
  open(<KnowledgePlacement moment={unfiled} onClose={() => {}} onSave={save} />);
  await expect.element(page.getByText(`Goes to: ${library!.name}`)).toBeVisible();
  const file = page.getByRole('button', { name: 'Add to knowledge' });
  await file.click();
  // The folder is undefined because the user chose none, so the save carries no folder that could
  // replace the stored one.
  await expect.poll(() => save).toHaveBeenLastCalledWith('Shoals', undefined);
});

test("doesn't warn about an unsaved name if the user leaves while the moment is being filed", async () => {
  // A promise runs its executor at once, so `end` is assigned before anything calls it. The save
  // stays pending until the test calls `end`.
  let end!: () => void;
  const saving = new Promise<void>((resolve) => (end = resolve));
  open(<KnowledgePlacement allowRename moment={moment} onClose={() => {}} onSave={() => saving} />);
  await page.getByRole('textbox', { name: 'Name' }).fill('Low water');
  // Joins all stored values, so the test can look for the typed name without knowing its key.
  const onDevice = () => Object.values(localStorage).join();
  // The draft must be stored before the user leaves. Otherwise the later check for its absence
  // would pass without any draft having existed.
  await expect.poll(onDevice).toContain('Low water');
  await page.getByRole('button', { name: 'Add to knowledge' }).click();
  // Leaves the page first and ends the save afterwards. The draft must still be removed, and no
  // toast may appear.
  open(null);
  end();
  await expect.poll(onDevice).not.toContain('Low water');
  expect(shown).not.toHaveBeenCalled();
});

/** Stores suggestions to add these people, as if the service had sent them. */
function suggest(...names: string[]): void {
  // The name doubles as the suggestion id, so the same list of names can serve as keys and as the
  // order of ids in the view below.
  const person = (person_name: string) =>
    testSuggestion({
      suggestion_id: person_name,
      kind: 'profile_relation',
      action: 'create',
      relation: { person_name, aliases: [], roles: [], reciprocal_roles: [] },
    });
  // Replaces the suggestions and the views together, so both agree. Without names, the view is
  // loaded but empty, which is how a test makes the last suggestion disappear.
  usePersonalizationStore.setState({
    suggestions: Object.fromEntries(names.map((name) => [name, person(name)])),
    suggestionViews: {
      [suggestionViewKey(undefined, moment.id)]: { ...emptyView, loaded: true, ids: names },
    },
  });
}

// Protects a user who is about to click when the content under the pointer changes.
test('ignores clicks on a suggestion that has just replaced another suggestion', async () => {
  suggest('Brunno');
  open(<MomentSuggestions momentId={moment.id} segments={[]} />);
  await expect.element(page.getByText('Brunno')).toBeVisible();
  // Only timeouts are faked, and only after the first suggestion is visible, so the test alone
  // decides when the pause ends.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // Registered as a callback, so real timers return even if an expectation fails.
  onTestFinished(() => void vi.useRealTimers());
  suggest('Agnes');
  const agnes = page.getByText('Agnes');
  await expect.element(agnes).toBeVisible();
  // An element inside an `inert` ancestor receives no clicks. After 1000 ms the attribute has to
  // be gone.
  expect(agnes.element().closest('[inert]')).not.toBeNull();
  vi.advanceTimersByTime(1000);
  await expect.poll(() => agnes.element().closest('[inert]')).toBeNull();
});

test("a new suggestion doesn't replace the suggestion that the user is answering", async () => {
  suggest('Brunno');
  open(<MomentSuggestions momentId={moment.id} segments={[]} />);
  await page.getByRole('button', { name: 'Review and add' }).click();
  await page.getByRole('textbox', { name: 'Name' }).fill('Bruno');
  // Puts Agnes before Brunno, so a component that simply shows the first id would now switch to
  // Agnes.
  suggest('Agnes', 'Brunno');
  // Delay the response, so that a wrong replacement would happen before the error is shown.
  await service.script('POST /suggestions:accept', { delayMs: 500, status: 400 });
  await page.getByRole('button', { name: 'Add person' }).click();
  await expect.poll(() => shown).toHaveBeenCalled();
  // The typed "Bruno" must survive both the new suggestion and the failed request. "Brunno" or
  // "Agnes" here would mean that the form had been filled again.
  await expect.element(page.getByRole('textbox', { name: 'Name' })).toHaveValue('Bruno');
});

// The button above is twice as high as the window, so the page scrolls. If the page shrank with
// the last suggestion, the browser would have to scroll back and this button could slide under the
// pointer.
test('no other button moves under the pointer when the last suggestion disappears', async () => {
  suggest('Brunno');
  open(
    <>
      <button className="w-full" style={{ height: 2 * innerHeight }}>
        Above
      </button>
      <MomentSuggestions momentId={moment.id} segments={[]} />
    </>,
  );
  const answer = page.getByRole('button', { name: 'Review and add' });
  await expect.element(answer).toBeVisible();
  scrollTo(0, document.body.scrollHeight);
  // Measured before the suggestion goes, since a removed element has no position. The coordinates
  // are relative to the window, as `elementFromPoint` expects.
  const { x, y } = answer.element().getBoundingClientRect();
  suggest();
  await expect.element(answer).not.toBeInTheDocument();
  expect(document.elementFromPoint(x, y)).not.toBe(page.getByText('Above').element());
});

test('selected text can be shared as a quote, unless it is too short, too long or being edited', async () => {
  const share = vi.fn<(text: string) => void>();
  open(
    <SelectionSharePopup onShare={share}>
      <p style={{ marginTop: 100 }}>
        The moon <b>pulls</b>
        {'\n  '}on the sea.
      </p>
      <div contentEditable suppressContentEditableWarning>
        Half a thought
      </div>
      <p>{'x'.repeat(501)}</p>
      <p>A</p>
    </SelectionSharePopup>,
  );
  const button = page.getByRole('button', { name: 'Share as a quote' });
  // Selects through the Selection API instead of dragging, so exactly the contents of one element
  // are selected, including nested tags.
  const select = async (text: string | RegExp) =>
    getSelection()!.selectAllChildren((await page.getByText(text).findElement()) as Node);
  const moon = /The moon/;

  // These are an editable text, one of 501 characters and one of a single character. Valid text is
  // selected first each time, so the button has to disappear and can't just be absent from the
  // start.
  for (const text of ['Half a thought', /xxx/, /^A$/]) {
    await select(moon);
    await expect.element(button).toBeVisible();
    await select(text);
    await expect.element(button).not.toBeInTheDocument();
  }
  await select(moon);
  await button.click();
  // The line break and the two spaces in the source arrive as one space, and the bold tag leaves
  // no trace in the text.
  expect(share).toHaveBeenCalledExactlyOnceWith('The moon pulls on the sea.');
  await expect.element(button).not.toBeInTheDocument();
});

test('starts a task for the assistant with the moment and a prompt', async () => {
  const body = { agent: true };
  await service.script('GET /assistant/capabilities', { status: 200, body });
  // The cast allows a user with nothing but an id.
  useAuthStore.setState({ authed: true, user: { id: 1 } as never });
  const router = open(<AssistantNextStep moment={{ id: 7, title: 'Tides & <moons>' }} />);
  await page.getByRole('button', { name: 'Sort out the to-dos' }).click();
  // Compares only the listed fields. The title contains `&` and `<`, which must reach the router
  // state unescaped.
  expect(router.state.location).toMatchObject({
    pathname: '/chat',
    state: {
      vorlaneAssistantTask: {
        moment: { id: 7 },
        title: 'Tides & <moons> · To-dos',
        prompt: expect.stringContaining('to-dos'),
      },
    },
  });
});
