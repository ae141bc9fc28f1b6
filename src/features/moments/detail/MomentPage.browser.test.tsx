/*
 * Tests the page of a moment in a real browser against a simulated service. A test usually
 * prepares the service through the API, draws the page with open(), acts as a user would, and then
 * checks the screen, the store or the requests that the service has recorded. Held answers and
 * scripted answers fix the order of events, so they must be set up before the action that causes
 * the request. The tests share one sign-in and one map from titles to ids, so a test that switches
 * accounts has to restore the tokens when it finishes.
 */
import { service } from '#base/testing/service.ts';
import { createMemoryRouter, MemoryRouter, Route, Routes } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement, undraw } from '#base/testing/renderElement.ts';
import { holdWaits } from '#base/testing/skipWaits.ts';
import { backKey } from '#routing/nativeBack.ts';
import { resetSession } from '#transport/session/generation.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';
import { deleteOwnRecords } from '#transport/session/userStorage.ts';
import '#ui/styles/styles.css';
import { FrameContext } from '#ui/page/frameContext.ts';
import { type ShowToast, ToastContext } from '#ui/toast/useToast.ts';
import { momentsApi } from '#models/moments/api.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { projectApi, projectMembersApi } from '#features/projects/api.ts';
import { projectRecordingsApi } from '#features/projects/recordingsApi.ts';
import { announceLocalMoments, keepLocalMoments } from '#features/upload/copies/localMarks.ts';
import { momentProcessingApi } from '../processing/api.ts';
import { type ColleagueAccess, noteColleagueMoments } from '../colleagueMoments.ts';
import { useMomentStore } from '../momentStore.ts';
import { speakerMapApi } from '#models/speakers/map/api.ts';
import { transcriptsApi } from '#models/transcripts/api.ts';
import MomentPage from './MomentPage.tsx';
import MomentRoute from './MomentRoute.tsx';

/**
 * Maps a title to the id that the service gave the moment. Tests that create a moment add it here,
 * because open() finds its moment by title.
 */
let ids: Map<string, number>;

// Signs in once for all tests. The ids are read here too, so they aren't known yet when the tables
// of test.each are built.
beforeAll(async () => {
  storeTokens(await service.signIn());
  const { moments } = await momentsApi.listMoments();
  ids = new Map(moments.map(({ id, title }) => [title, id]));
});
beforeEach(() => service.reset());

/**
 * Draws the page for a title that must be in ids. The query becomes the search part of the URL,
 * and messages go to onToast instead of the screen, so that a test can count them.
 */
function open(title: string, query = '', onToast = (_message: unknown) => {}, state = {}): void {
  const id = ids.get(title)!;
  const element = <MomentPage momentId={id} variant="page" />;
  // The path matches any URL, because the page gets its id as a prop. The router is still needed
  // for the query and the history entry.
  const router = createMemoryRouter([{ path: '*', element }], {
    initialEntries: [{ pathname: `/moments/${id}`, search: query, state }],
  });
  const showToast: ShowToast = (message) => {
    onToast(message);
    return () => {};
  };
  renderElement(
    <ToastContext value={showToast}>
      <div style={{ display: 'flex', height: 600 }}>
        <RouterProvider router={router} />
      </div>
    </ToastContext>,
  );
}

const tides = 'Evening class: how tides work';
const transcriptTab = page.getByRole('tab', { name: 'Transcript' });
/**
 * Compares only the beginning of a call. “GET /moments/5” therefore also counts “GET
 * /moments/5/transcript”, which some tests use on purpose, and would count “GET /moments/51” too.
 */
const requestsTo = async (call: string) =>
  (await service.requests()).filter((request) => request.call.startsWith(call));

// The quote is in lower case although the passage begins with a capital, so the search must ignore
// case. The time is 64 s, but the player must stand within half a second of 63.2 s, so it has to
// go to the start of the passage and not to the time in the link.
test.each([
  ['a quote', 'quote=we%20call%20it%20a%20spring%20tide'],
  ['a time', 'start_ms=64000'],
])('a link with %s scrolls to the passage and moves the player there', async (_kind, place) => {
  open(tides, `?tab=transcript&${place}`);
  const words = page.getByText('We call it a spring tide');
  await expect.element(words).toBeInViewport();
  await expect.poll(() => document.querySelector('audio')!.currentTime).toBeCloseTo(63.2, 0);
  expect(document.querySelector('audio')!.paused).toBe(true);
});

test.each(['segment_id=segment-note-', 'quote=forty-two%20tools'])(
  'a link with %s scrolls to the passage of a note',
  async (place) => {
    const note = 'Ideas for the spring newsletter';
    const onToast = vi.fn();
    // Completes the segment id here, where the id of the note is known. With id 7, “segment-note-”
    // becomes “segment-note-7”, while the quote doesn't end in a hyphen and stays as it is.
    open(note, `?tab=transcript&${place.replace(/-$/, `-${ids.get(note)}`)}`, onToast);
    const words = page.getByText('forty-two tools');
    await expect.element(words).toHaveClass('vl-seg-flash');
    expect(onToast).not.toHaveBeenCalled();
  },
);

test('a source in the summary leads to its passage even if the transcript is still loading', async () => {
  // Holds back the transcript until after the click, so that the jump is requested before its
  // passage exists and has to be carried out later.
  await service.hold(`GET /moments/${ids.get(tides)}/transcript`);
  open(tides);
  const chapter = page.getByText('Spring and neap', { exact: true });
  await expect.element(chapter).toBeVisible();
  const statement = chapter.element().closest('.has-evidence')!;
  // Keeps the element itself, because the test later checks that the focus returns to this very
  // button.
  const sources = statement.querySelector('.vl-evidence__trigger')!;
  await userEvent.click(sources);
  await page.getByRole('button', { name: 'Show in the transcript' }).click();
  await service.release();
  await expect.element(page.getByText('We call it a spring tide')).toBeInViewport();

  // The back key of a phone first returns to the statement, and only then leaves the page.
  const pressBack = () => !window.dispatchEvent(new Event(backKey, { cancelable: true }));
  // dispatchEvent returns false if a listener has cancelled the event. Negated, true means that
  // the page has used the key itself, and false means that it has left the key to the phone.
  expect(pressBack()).toBe(true);
  await expect.element(chapter).toBeInViewport();
  await expect.poll(() => document.activeElement).toBe(sources);
  await expect.poll(pressBack).toBe(false);
});

test("the first part of a long transcript can be read, and doesn't move when the rest is loaded", async () => {
  const call = `GET /moments/${ids.get(tides)}/transcript`;
  const lines = (from: number, to: number) =>
    Array.from({ length: to - from }, (_, index) => `Line ${from + index}`);
  // Builds one page of a transcript. The text also serves as the segment id, so the texts must
  // differ. Without a token, hasMore is false and the transcript ends there.
  const answer = (texts: string[], nextPageToken?: string) => ({
    status: 200,
    body: {
      transcript: {
        revision: '9',
        segments: texts.map((text) => ({ segmentId: text, text })),
      },
      pageInfo: { nextPageToken, hasMore: nextPageToken !== undefined },
    },
  });
  const id = ids.get(tides)!;
  const { revision, segments } = (await transcriptsApi.getMomentTranscript(id))!;
  const { segment_id, text } = segments[0]!;
  await transcriptsApi.updateMomentTranscript(id, [{ kind: 'upsert', segment_id, text }], revision);
  await service.script(call, answer(lines(0, 100), 'p2'));
  await service.script(call, { status: 503 });
  open(tides, '?tab=transcript');
  const last = page.getByText('Line 99', { exact: true });
  await expect.element(page.getByText('Line 0', { exact: true })).toBeVisible();
  const again = page.getByRole('button', { name: /Try again/ });
  await expect.element(again).toBeInTheDocument();
  again.element().scrollIntoView({ block: 'end' });
  await expect.element(last).toBeInViewport();

  await service.script(call, answer(lines(0, 100), 'p2'));
  await service.script(call, answer(lines(100, 1000)));
  // Measures the last line that was already there just before the rest arrives. A difference of
  // less than 2 pixels afterwards allows for rounding, but not for a jump.
  const { top } = last.element().getBoundingClientRect();
  await again.click();
  await expect.element(page.getByText('Line 100', { exact: true })).toBeVisible();
  expect(Math.abs(last.element().getBoundingClientRect().top - top)).toBeLessThan(2);
});

test('a click on a time in the transcript starts the playback there, and marks the passage being played', async () => {
  open(tides);
  await transcriptTab.click();
  await page.getByRole('button', { name: '0:30' }).click();
  // Polls, because the mark follows the playback and appears some time after the click.
  await expect
    .poll(() => document.querySelector('[aria-current="true"]')?.textContent)
    .toContain('0:30');
  await expect.poll(() => document.querySelector('audio')!.paused).toBe(false);
});

test('“Edit transcript” in the menu opens the first visible passage', async () => {
  open(tides, '?tab=transcript');
  await expect.element(page.getByRole('button', { name: '0:30' })).toBeInTheDocument();
  const toolbar = document.querySelector('[data-detail-toolbar]')!;
  // Scrolls the container of the toolbar, so that the first visible passage need not be the first
  // one of the transcript.
  toolbar.parentElement!.scrollTop = 300;
  await page.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: 'Edit transcript', exact: true }).click();
  // Wait until the menu has closed, because it then returns the focus to its button.
  await expect
    .element(page.getByRole('button', { name: 'Add to project' }))
    .not.toBeInTheDocument();
  const field = page.getByRole('textbox', { name: 'Edit transcript' });
  // The field could have the focus for a moment and then lose it to the menu button. The pause
  // makes the check below fail in that case.
  await new Promise((resolve) => setTimeout(resolve, 100));
  await expect.element(field).toHaveFocus();
  const { top } = field.element().getBoundingClientRect();
  // A passage that is partly covered by the toolbar doesn't count as visible, so the field must
  // begin at or below the lower edge of the toolbar.
  expect(top).toBeGreaterThanOrEqual(toolbar.getBoundingClientRect().bottom);
});

// The first row stands for the user's own moment. The expected names must be in the order of the
// keys in offers below, because the arrays are compared element by element.
test.each<[ColleagueAccess | undefined, (string | undefined)[]]>([
  [undefined, ['title', 'words', 'speakers', 'folder', 'link']],
  ['edit', ['title', 'words']],
  ['read', []],
])(
  "a moment offers only the actions that the user's access (%s) allows",
  async (access, allowed) => {
    if (access) noteColleagueMoments([ids.get(tides)!], { access, projectId: '' });
    // Clears the session storage, so that the access noted for this moment doesn't limit the tests
    // that follow.
    onTestFinished(() => sessionStorage.clear());
    open(tides, '?tab=transcript');
    await expect.element(page.getByRole('button', { name: '0:30' })).toBeInTheDocument();
    await page.getByRole('button', { name: 'More actions' }).click();
    // Waits for an entry that the menu shows with every kind of access. The lookup below doesn't
    // wait, so without this an action could seem to be missing just because the menu hasn't been
    // drawn.
    await expect.element(page.getByText(/^Speakers \d/)).toBeVisible();
    const offers = {
      title: page.getByRole('button', { name: tides }),
      words: page.getByRole('button', { name: 'Edit transcript', exact: true }),
      speakers: page.getByText('Name the speakers'),
      folder: page.getByRole('button', { name: 'Add to knowledge' }),
      link: page.getByRole('button', { name: 'Share', exact: true }),
    };
    const found = Object.entries(offers).filter(([, offer]) => offer.elements().length > 0);
    expect(found.map(([what]) => what)).toEqual(allowed);
  },
);

// Unlike the test above, this one notes no access beforehand. The page has to find out from the
// service that the user is only a viewer of the project that contains the moment.
test("a colleague's moment offers only allowed actions, even if it is opened by its URL", async () => {
  onTestFinished(async () => storeTokens(await service.signIn()));
  const about = { name: 'Tides', description: '' };
  const { project_id: id, name } = await projectApi.createProject(about);
  await projectRecordingsApi.addToProject({ id, name }, [ids.get(tides)!]);
  const { token } = await projectMembersApi.createProjectInvitation(id, { role: 'viewer' });
  // The project, the recording and the invitation need the owner's tokens, so the accounts are
  // switched only now. The session is reset so that nothing loaded for the owner remains for the
  // viewer.
  storeTokens(await service.signIn('maud@example.com'));
  resetSession();
  await projectMembersApi.acceptProjectInvitation(token);
  open(tides);
  await expect.element(page.getByRole('heading', { name: tides })).toBeVisible();
  await expect
    .element(page.getByRole('button', { name: 'Share', exact: true }))
    .not.toBeInTheDocument();
  // The title is a button only where it can be edited. The heading checked above shows that the
  // title itself has been drawn.
  await expect.element(page.getByRole('button', { name: tides })).not.toBeInTheDocument();
});

// In the second row, the owner has already taken the recording out when the former member tries
// to. Both rows must end the same way, so removing something that is already gone must not leave
// the entry or the dialog behind.
test.for([
  ['Harbour', false],
  ['Quay', true],
] as const)(
  'a removed member can take their recording out of the project “%s” (already taken out: %s)',
  async ([name, isOut]) => {
    const sam = await service.signIn();
    const maud = await service.signIn('maud@example.com');
    onTestFinished(() => storeTokens(sam));
    // Reads the id from the tokens stored at this moment, so it has to happen before the other
    // account's tokens replace them.
    const userId = String(accessTokenUserId());
    storeTokens(maud);
    const { project_id: id } = await projectApi.createProject({ name, description: '' });
    const { token } = await projectMembersApi.createProjectInvitation(id, { role: 'editor' });
    storeTokens(sam);
    await projectMembersApi.acceptProjectInvitation(token);
    const recordings = [ids.get(tides)!];
    await projectRecordingsApi.addToProject({ id, name }, recordings);
    storeTokens(maud);
    // The member is removed after adding the recording, which leaves the recording in a project
    // that its owner no longer belongs to.
    await projectMembersApi.removeProjectMember(id, userId);
    if (isOut) await projectRecordingsApi.takeFromProject({ id, name }, recordings);
    storeTokens(sam);

    open(tides);
    const menu = page.getByRole('button', { name: 'More actions' });
    const entry = page.getByRole('button', { name: `Remove from “${name}”` });
    await menu.click();
    await entry.click();
    await page.getByRole('dialog').getByRole('button', { name: 'Remove', exact: true }).click();
    await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
    await menu.click();
    // Waits for another entry of the reopened menu first. Otherwise the check for the missing
    // entry could pass before the menu is drawn.
    await expect.element(page.getByRole('button', { name: 'Add to knowledge' })).toBeVisible();
    await expect.element(entry).not.toBeInTheDocument();
    // Reads the project's moments as the owner of the project, because the other account is no
    // longer a member.
    storeTokens(maud);
    expect((await projectApi.listProjectMoments(id)).items).toEqual([]);
  },
);

test('a recording that another device has added to a project can be removed from it here', async () => {
  const name = 'Lighthouse';
  const { project_id: id } = await projectApi.createProject({ name, description: '' });
  await projectRecordingsApi.addToProject({ id, name }, [ids.get(tides)!]);
  // Deletes the records kept here for this user, including any trace of the addition above. The
  // menu can then name the project only if the page asks the service.
  deleteOwnRecords(accessTokenUserId()!);
  open(tides);
  await page.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: `Remove from “${name}”` }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Remove', exact: true }).click();
  await expect.poll(async () => (await projectApi.listProjectMoments(id)).items).toEqual([]);
});

test("doesn't search the projects for a moment that is in the user's own list", async () => {
  resetSession();
  open(tides);
  // Waits until the list has been loaded and contains the moment. Without this, the check for
  // requests could pass simply because the page hasn't started yet.
  await expect
    .poll(() => useMomentStore.getState().moments.map(({ id }) => id))
    .toContain(ids.get(tides));
  expect(await requestsTo('GET /projects')).toEqual([]);
});

// Uses the route instead of open(), because the id must come from the URL here, and open() would
// pass a valid number directly.
test('shows a way back if the URL contains no valid id', async () => {
  renderElement(
    <MemoryRouter initialEntries={['/moments/abc']}>
      <Routes>
        <Route path="/moments/:id" element={<MomentRoute />} />
      </Routes>
    </MemoryRouter>,
  );
  await expect.element(page.getByRole('link', { name: 'Back to all recordings' })).toBeVisible();
});

test('the dialog for naming speakers closes when all speakers are skipped', async () => {
  open(tides);
  await page.getByRole('button', { name: 'More actions' }).click();
  await page.getByText(/^Speakers \d/).click();
  await page.getByRole('button', { name: 'Name the speakers' }).click();
  const skip = page.getByRole('button', { name: 'Skip' });
  await expect.element(skip).toBeVisible();
  // Clicks the first “Skip” button, if there is one, and returns how often the question is still
  // shown. Polling repeats this for each speaker until it returns 0. The click goes straight to
  // the element, because waiting for a button would fail once the dialog has closed.
  function skipNext(): number {
    (skip.elements()[0] as HTMLElement | undefined)?.click();
    return page.getByText('Who spoke?').elements().length;
  }
  await expect.poll(skipNext).toBe(0);
});

/**
 * Replaces the names of all speakers with “Speaker 1”, “Speaker 2” and so on, in the order of the
 * map, so that the page has somebody to ask about. The map that was just read is passed along with
 * the update.
 */
async function removeSpeakerNames(momentId: number): Promise<void> {
  const { summary_run_id: runId = '' } = (await momentsApi.getMoment(momentId)).moment;
  const map = await speakerMapApi.getSpeakerMap(runId);
  const nameless = map.speakers.map(({ speaker_id }, index) => ({
    speaker_id,
    display_name: `Speaker ${index + 1}`,
    subject: 'unspecified' as const,
  }));
  await speakerMapApi.updateSpeakerMap(runId, nameless, [], undefined, map);
}

test("the text appears beside the space for the speaker review, and isn't loaded twice", async () => {
  // A wide window leaves space beside the text for the review. The size is restored afterwards,
  // because other tests rely on the width of a phone.
  await page.viewport(1440, 900);
  onTestFinished(() => page.viewport(414, 896));
  const id = ids.get(tides)!;
  await removeSpeakerNames(id);
  resetSession();
  onTestFinished(resetSession);
  useAuthStore.setState({ authed: true, user: { id: accessTokenUserId() } as never });
  // Clears the recorded requests, so that the count at the end covers only what the page itself
  // has loaded.
  await service.reset();
  await service.hold(`GET /moments/${id}/speaker-review`);
  const stopWaiting = holdWaits(500);
  open(tides);
  // The store already has the transcript while the text is still missing from the screen. This
  // shows that the page is waiting for the speaker review and not for the text.
  await expect
    .poll(() => useMomentStore.getState().currentDetail?.editable_transcript)
    .toBeDefined();
  const text = page.getByText('Spring and neap', { exact: true });
  await expect.element(text).not.toBeInTheDocument();
  await service.release();
  await expect.element(text).toBeVisible();
  // The space at the side must be reserved by the time the text appears, before the review itself
  // is shown. Otherwise the text would move when the review arrives.
  expect(document.documentElement.style.getPropertyValue('--vl-side-room')).not.toBe('');
  stopWaiting();
  await expect.element(page.getByText('Who spoke?')).toBeVisible();
  // The transcript was loaded before the review was released, so a second request would mean that
  // the page loaded it again to show it.
  expect(await requestsTo(`GET /moments/${id}/transcript`)).toHaveLength(1);
});

test('a name that was given in the transcript also shows in the dialog for naming speakers', async () => {
  await removeSpeakerNames(ids.get(tides)!);
  open(tides, '?tab=transcript');
  // Waits until the review is in the store with the old name. The new name must then reach a
  // review that has already been loaded, which is the case being tested.
  await expect.poll(() => useMomentStore.getState().speakerReviews[ids.get(tides)!]).toBeDefined();
  await page.getByRole('button', { name: 'Edit Speaker 1' }).first().click();
  await userEvent.keyboard('Anna{Enter}');
  await expect.element(page.getByRole('button', { name: 'Edit Anna' }).first()).toBeVisible();

  await page.getByRole('button', { name: 'More actions' }).click();
  await page.getByText(/^Speakers \d/).click();
  await page.getByRole('button', { name: 'Name the speakers' }).click();
  await page.getByRole('tab', { name: 'Anna' }).click();
  await expect.element(page.getByRole('textbox', { name: 'Name' })).toHaveValue('Anna');
  await expect
    .element(page.getByRole('tab', { name: 'Someone else', selected: true }))
    .toBeVisible();
});

test('closing a dialog returns the focus to the menu that opened it', async () => {
  open(tides);
  const more = page.getByRole('button', { name: 'More actions' });
  await more.click();
  await page.getByRole('button', { name: 'Add to knowledge' }).click();
  await expect.element(page.getByRole('searchbox')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(more).toHaveFocus();
});

test('trims a new title before saving it, and never saves an empty title', async () => {
  const shown: unknown[] = [];
  open(tides, '', (message) => shown.push(message));
  const title = page.getByRole('textbox', { name: 'Edit the title' });
  await page.getByRole('button', { name: tides }).click();
  await title.fill('   ');
  await userEvent.keyboard('{Enter}');
  await expect.element(title).not.toBeInTheDocument();
  await expect.element(page.getByRole('button', { name: tides })).toHaveFocus();
  // A title of three spaces is empty after trimming, so the editor closes with the old title and
  // sends nothing.
  expect(await requestsTo('PATCH /moments')).toHaveLength(0);

  await page.getByRole('button', { name: tides }).click();
  await title.fill(' Tides ');
  // Makes the first attempt to save fail. The editor must then stay open with the text as it was
  // typed, spaces included, so that a second Enter can send it again.
  await service.script(`PATCH /moments/${ids.get(tides)}`, { status: 500 });
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => requestsTo('PATCH /moments')).toHaveLength(1);
  await expect.poll(() => shown).toHaveLength(1);
  await expect.element(title).toHaveValue(' Tides ');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('button', { name: 'Tides', exact: true })).toBeVisible();
});

test('keeps the title editor open if the user types on while the title is being saved, and can restore the old title', async () => {
  const agnes = 'Agnes, who lends forty tools';
  open(agnes);
  const title = page.getByRole('textbox', { name: 'Edit the title' });
  await page.getByRole('button', { name: agnes }).click();
  // Keeps the first save unfinished, so that the typing below happens while it is under way.
  await service.hold(`PATCH /moments/${ids.get(agnes)}`);
  await title.fill('Agnes');
  await userEvent.keyboard('{Enter}');
  const save = page.getByRole('button', { name: 'Save' });
  await expect.element(save).toHaveAttribute('aria-busy');
  await userEvent.keyboard(' and Tom');
  // The typed text now differs from the title being saved, so the button must be usable again
  // although the request hasn't been answered.
  await expect.element(save).not.toHaveAttribute('aria-busy');
  await service.release();
  const saved = () => useMomentStore.getState().currentDetail!.moment.title;
  await expect.poll(saved).toBe('Agnes');
  await expect.element(title).toHaveValue('Agnes and Tom');
  // The title must be compared with the saved “Agnes” and not with the title from when the editor
  // was opened. Otherwise restoring the old title would look like no change and wouldn't be saved.
  await title.fill(agnes);
  await userEvent.keyboard('{Enter}');
  await expect.poll(saved).toBe(agnes);
});

test('the back key of a phone closes the title editor without saving', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Nets' });
  ids.set('Nets', id);
  open('Nets');
  await page.getByRole('button', { name: 'Nets', exact: true }).click();
  await page.getByRole('textbox', { name: 'Edit the title' }).fill('New nets');
  window.dispatchEvent(new Event(backKey, { cancelable: true }));
  await expect.element(page.getByRole('button', { name: 'Nets', exact: true })).toBeVisible();
  // Asks the service, because the old title on the screen alone wouldn't show that nothing was
  // sent.
  expect((await momentsApi.getMoment(id)).moment.title).toBe('Nets');
});

test('on phones, the title editor has a whole line below the breadcrumb', async () => {
  const { id } = await momentsApi.createMoment({ title: 'A narrow title' });
  renderElement(
    <FrameContext value={{ framed: true, inWorkspace: true }}>
      <MemoryRouter>
        <MomentPage momentId={id} variant="page" />
      </MemoryRouter>
    </FrameContext>,
  );
  await page.getByRole('button', { name: 'A narrow title', exact: true }).click();
  const { width } = page
    .getByRole('textbox', { name: 'Edit the title' })
    .element()
    .getBoundingClientRect();
  // In a window 414 pixels wide, the field must be wider than 364 pixels, which leaves no space
  // for the breadcrumb on the same line.
  expect(width).toBeGreaterThan(innerWidth - 50);
});

test("an unchanged title editor doesn't undo a title that somebody else has saved since it was opened", async () => {
  const { id } = await momentsApi.createMoment({ title: 'Plan' });
  ids.set('Plan', id);
  open('Plan');
  await page.getByRole('button', { name: 'Plan', exact: true }).click();
  // Changes the title behind the page's back, so that the open editor still contains “Plan”.
  // Sending this unchanged text on Enter would overwrite the newer title.
  await momentsApi.updateMoment(id, { title: 'Their plan' });
  await userEvent.keyboard('{Enter}');
  await expect
    .element(page.getByRole('textbox', { name: 'Edit the title' }))
    .not.toBeInTheDocument();
  expect((await momentsApi.getMoment(id)).moment.title).toBe('Their plan');
});

test('removes a moment from the lists when a new title shows that another device has deleted it', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Gone' });
  ids.set('Gone', id);
  // Loads the list first, so that it contains the moment and its removal can be seen.
  await useMomentStore.getState().loadMoments();
  open('Gone');
  await page.getByRole('button', { name: 'Gone', exact: true }).click();
  const title = page.getByRole('textbox', { name: 'Edit the title' });
  await title.fill('Still here');
  // Deletes the moment after the editor has been opened, so the page first learns of it from the
  // failed save. The typed text must stay in the field.
  await momentsApi.deleteMoment(id);
  await userEvent.keyboard('{Enter}');
  const isListed = () => useMomentStore.getState().moments.some((moment) => moment.id === id);
  await expect.poll(isListed).toBe(false);
  await expect.element(title).toHaveValue('Still here');
});

test('returning to the window shows changes made elsewhere, and whether the moment was deleted', async () => {
  const { id } = await momentsApi.createMoment({ title: 'Seen' });
  ids.set('Seen', id);
  open('Seen');
  await expect.element(page.getByRole('button', { name: 'Seen', exact: true })).toBeVisible();
  // Replaces only the clock. Real timers must keep running, because the polling and the pause of
  // 300 ms below depend on them.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const comeBack = () => {
    vi.setSystemTime(Date.now() + 31_000);
    window.dispatchEvent(new Event('focus'));
  };
  await momentsApi.updateMoment(id, { title: 'Renamed' });
  await service.script(`GET /moments/${id}`, { held: true });
  comeBack();
  await expect.poll(() => requestsTo(`GET /moments/${id}`)).not.toHaveLength(0);
  // Selects the heading while the answer is still held. The new title must not replace text that
  // the user has selected, so the old one has to remain until the selection is removed.
  document.getSelection()!.selectAllChildren(document.querySelector('h1')!);
  await service.release();
  // Gives an unwanted update time to appear. Without the pause, the old title would be found even
  // if it were about to be replaced.
  await new Promise((resolve) => setTimeout(resolve, 300));
  await expect.element(page.getByRole('button', { name: 'Seen', exact: true })).toBeVisible();
  document.getSelection()!.removeAllRanges();
  // A return is ignored while an earlier return is still being handled, so return until the new title shows.
  const shownOnReturn = () => {
    comeBack();
    return page.getByRole('button', { name: 'Renamed' }).elements().length;
  };
  await expect.poll(shownOnReturn).toBe(1);
  await momentsApi.deleteMoment(id);
  await expect.poll(shownOnReturn).toBe(0);
});

test('shows changes made elsewhere while the page stays open, and loads the transcript again only if it has changed', async () => {
  // The intervals are replaced too, so that the test can let minutes pass at once. setTimeout
  // stays real.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  // At midnight, the page loads everything again.
  vi.setSystemTime(new Date().setHours(12, 0));
  const id = ids.get(tides)!;
  open(tides, '?tab=transcript');
  await expect.element(page.getByText('We call it a spring tide')).toBeVisible();
  const { revision, segments } = (await transcriptsApi.getMomentTranscript(id))!;
  // Forgets the requests made while the page was opening, including the one for the transcript, so
  // that both counts below start at 0.
  await service.reset();
  // Lets a minute pass and then looks. Inside a poll, each attempt is another minute. The comma
  // after the type parameter keeps TSX from reading it as a tag.
  const inAMinute = <Seen,>(see: () => Seen) => {
    vi.advanceTimersByTime(60_000);
    return see();
  };
  const looks = async () => (await requestsTo(`GET /moments/${id}`)).length;
  // More than 8 requests show that the page keeps checking for changes. The calls are matched by
  // their beginning, so requests below the moment's path count as well.
  await expect.poll(() => inAMinute(looks)).toBeGreaterThan(8);
  expect(await requestsTo(`GET /moments/${id}/transcript`)).toHaveLength(0);

  const { segment_id } = segments[0]!;
  // The revision makes the text differ from the current one. With revision 3, it is “Corrected 3”.
  const text = `Corrected ${revision}`;
  await transcriptsApi.updateMomentTranscript(id, [{ kind: 'upsert', segment_id, text }], revision);
  const shown = () => page.getByText(text).elements().length;
  await expect.poll(() => inAMinute(shown)).toBe(1);
});

test('saves an edited title when the user leaves the page, even if the first request fails', async () => {
  const reservations = 'Why reservations get abandoned';
  const id = ids.get(reservations)!;
  open(reservations);
  await page.getByRole('button', { name: reservations }).click();
  await service.script(`PATCH /moments/${id}`, { status: 503 });
  await page.getByRole('textbox', { name: 'Edit the title' }).fill('Reservations');
  // Removes the page while the title is unsaved. The save and its repetition after the 503 must
  // therefore not depend on the page still being there.
  undraw();
  const title = async () => (await momentsApi.getMoment(id)).moment.title;
  await expect.poll(title).toBe('Reservations');
});

test('shows an error if an export fails, and allows another export at once', async () => {
  const shown: unknown[] = [];
  open('Why reservations get abandoned', '', (message) => shown.push(message));
  const download = async () => {
    await page.getByRole('button', { name: 'Export' }).click();
    await page.getByRole('menuitem', { name: 'Markdown file' }).click();
  };
  await service.script('POST /exports', { status: 500 });
  await download();
  await expect.poll(() => shown.length).toBe(1);
  await download();
  // The first export fails when it is created and never gets as far as a GET request. The single
  // one therefore belongs to the second export, which proves that it was started.
  await expect.poll(() => requestsTo('GET /exports')).toHaveLength(1);
});

test("prints the whole transcript, including lines that aren't rendered on the screen", async () => {
  open('Why reservations get abandoned', '?tab=transcript');
  await expect.element(page.getByText('Morning, everyone.')).toBeVisible();
  await expect
    .poll(() => {
      // Sends the event on each attempt, because the page can put the whole text on paper only
      // once the transcript has been loaded.
      window.dispatchEvent(new Event('beforeprint'));
      return document.querySelector('.vl-paper')?.textContent;
    })
    .toContain('I will call all six by Wednesday.');
  window.dispatchEvent(new Event('afterprint'));
  // The printed copy exists only from beforeprint to afterprint, so it must not stay in the
  // document.
  expect(document.querySelector('.vl-paper')).toBeNull();
});

test("says that a recording contains no speech, and offers a way back if the moment doesn't exist", async () => {
  open('Car park');
  await expect.element(page.getByText('No speech detected')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Export' })).not.toBeInTheDocument();
  // Uses an id that no moment has, so that the service has nothing to return.
  ids.set('gone', 9999);
  open('gone');
  await expect.element(page.getByRole('link', { name: 'Back to all recordings' })).toBeVisible();
});

test('shows the text of a summary while its picture is still loading', async () => {
  await service.hold('GET /summary/runs/*');
  open(tides);
  const text = page.getByText('Spring and neap', { exact: true });
  await expect.element(text).toBeVisible();
  // An element under aria-hidden can still count as visible, so this separately checks that screen
  // readers can reach the text as well.
  expect(text.element().closest('[aria-hidden]')).toBeNull();
  await service.release();
});

test("a suggestion that loads late doesn't move the text that is being read", async () => {
  await service.hold('GET /suggestions');
  open('Moving the workshop to Mill Lane');
  const section = page.getByRole('heading', { name: /^The lathe/, level: 2 });
  await expect.element(section).toBeVisible();
  // Makes sure that the request is under way and unanswered before the position is measured.
  // Afterwards the position must be exactly the same, with no tolerance.
  await expect.poll(() => requestsTo('GET /suggestions')).toHaveLength(1);
  const { top } = section.element().getBoundingClientRect();
  await service.release();
  const suggestion = page.getByRole('region', { name: 'Suggestions' });
  await expect.element(suggestion).toBeInTheDocument();
  expect(section.element().getBoundingClientRect().top).toBe(top);
});

test('shows progress, not a missing summary, while the summary is being written', async () => {
  const sources = [{ type: 'text' as const, text: 'Slowly.' }];
  const { id } = await momentsApi.createMoment({ title: 'Slow', sources });
  ids.set('Slow', id);
  await service.holdProcessing();
  await momentProcessingApi.processMoment(id);
  // Holds back the transcript as well, so that the page has neither a summary nor a text and could
  // mistake this for a missing summary.
  await service.hold(`GET /moments/${id}/transcript`);
  open('Slow');
  await expect.element(page.getByRole('button', { name: 'Slow' })).toBeVisible();
  await expect.element(page.getByRole('progressbar').first()).toBeVisible();
  // query() doesn't wait, so this comes after the progress bar has appeared, when the page has
  // decided what to show.
  expect(page.getByText('No summary yet').query()).toBeNull();
  await service.release();
  await expect.element(page.getByText('Slowly.').first()).toBeVisible();
});

test('looks for the rest of a recording on another device only if this device has not recorded it', async () => {
  const id = ids.get(tides)!;
  const { accessToken } = await service.newSession();
  // Takes the real answer and adds only the warning, so that the rest of the moment stays valid.
  // The fetch uses a session of its own and not the tokens of the page.
  const answer = await fetch(`${service.address}/api/v1/moments/${id}`, {
    headers: { Authorization: `Bearer ${accessToken}` },
  });
  const warnings = [{ code: 'VORLANE_RECORDING_INCOMPLETE' }];
  const body = { ...((await answer.json()) as object), warnings };
  // Scripts the answer 99 times, so that the warning is still there if the page loads the moment
  // again. The hint can then disappear only because of the local mark.
  await service.script(`GET /moments/${id}`, { body }, 99);
  open(tides);
  const hint = page.getByText(/Open Vorlane there/);
  await expect.element(hint).toBeVisible();
  keepLocalMoments(undefined, [id]);
  // The page is already open, so the new mark has to be announced before the hint can react to it.
  announceLocalMoments();
  await expect.element(hint).not.toBeInTheDocument();
});

test('keeps the title that the user types while the finished summary sets another title', async () => {
  const sources = [{ type: 'text' as const, text: 'Slowly.' }];
  const { id } = await momentsApi.createMoment({ title: 'Recording · 09:05', sources });
  ids.set('New', id);
  await service.holdProcessing();
  await momentProcessingApi.processMoment(id);
  open('New');
  await page.getByRole('button', { name: 'Recording · 09:05' }).click();
  await page.getByRole('textbox', { name: 'Edit the title' }).fill('Mine');
  await service.release();
  const title = async () => (await momentsApi.getMoment(id)).moment.title;
  // Waits until the summary has set its title before pressing Enter. If the typed title were saved
  // earlier, the two wouldn't compete, and the test would prove nothing.
  await expect.poll(title).toBe('Slowly');
  await userEvent.keyboard('{Enter}');
  await expect.poll(title).toBe('Mine');
});
