/*
 * Checks the sections for people, conversation composition and insights one by one, without the
 * page around them. Most tests act through the view and then compare it with the service or the
 * profile store. Changes made directly through `peopleApi` stand for another device: the view
 * holds an older etag, so its first save reports a conflict and the second one goes through. Held
 * and scripted responses make it possible to look at the view while a request is running or after
 * it has failed.
 */
import { comeBackLater } from '#base/testing/comeBackLater.ts';
import { service } from '#base/testing/service.ts';
import type { ReactNode } from 'react';
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { peopleApi } from '#models/people/api.ts';
import { setLanguage } from '#i18n/languages.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { CompositionSection } from './composition/CompositionSection.tsx';
import { ProfileInsightsSection } from './insights/ProfileInsightsSection.tsx';
import { RelationEdgeForm } from '#features/people/edit/RelationEdgeForm.tsx';
import { PeopleSection } from '#features/people/PeopleSection.tsx';
import { useProfileStore } from '#features/profile/profileStore.ts';

/**
 * With `exact`, “Edit” doesn't match “Edit link”. Patterns are used where a part of the name is
 * enough.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
/**
 * The comma ends the name, so “Ruth” doesn't find a person called “Ruthie”.
 */
const person = (name: string) => button(new RegExp(`^${name}, `));
/**
 * Reads the store and not the page, and needs a loaded profile.
 */
const names = () => useProfileStore.getState().profile!.relations.map((each) => each.person_name);

const show = (view: ReactNode) =>
  renderElement(
    <ToastProvider>
      <MemoryRouter>{view}</MemoryRouter>
    </ToastProvider>,
  );

// The tests look for English texts, so the language is set first. The old session ends before the
// new tokens are stored, and these must be there before the profile is requested.
beforeEach(async () => {
  await setLanguage('en');
  await service.reset();
  resetSession();
  storeTokens(await service.signIn());
  await useProfileStore.getState().loadProfile();
});

test('keeps a typed note after a conflict, and saves it at the next attempt', async () => {
  show(<PeopleSection />);
  await person('Idris').click();
  // Waits until the links of this person are shown before one of them is opened.
  await expect.element(button('Remove link with Mara')).toBeVisible();
  await button('Colleague').first().click();
  await button('Edit link').click();
  await page.getByLabelText('Note').fill('Share a desk');

  const [edge] = (await peopleApi.listProfileRelationEdges()).items;
  // The other device changes the roles, the user only the note, so the two changes can be
  // combined.
  const theirs = { ...edge!, roles: [{ type: 'mentor' as const }] };
  await peopleApi.updateProfileRelationEdge(edge!.edge_id, theirs, edge!.etag);
  // Fails because the etag in the form is old. The typed note must survive this, as the user would
  // otherwise have to write it again.
  await button('Save').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await expect.element(page.getByLabelText('Note')).toHaveValue('Share a desk');
  await button('Save').click();
  await expect.element(page.getByText('Share a desk')).toBeVisible();
  // The stored edge has the roles of the other device and the note of the user.
  expect(await peopleApi.getProfileRelationEdge(edge!.edge_id)).toMatchObject({
    roles: theirs.roles,
    description: 'Share a desk',
  });
});

test('allows changes to an edge if a second one connects the same people', async () => {
  const [edge] = (await peopleApi.listProfileRelationEdges()).items;
  // Copies the first edge, so that two edges connect the same people with the same roles.
  await peopleApi.createProfileRelationEdge({ ...edge!, description: 'Once more' });
  const links = (await peopleApi.listProfileRelationEdges()).items;
  const { relations } = useProfileStore.getState().profile!;
  const form = {
    relations,
    edges: links,
    saving: false,
    onCancel() {},
    onSubmit: async () => true,
  };
  // The form is shown alone, with both edges as its surroundings. Its check for duplicates must
  // not block the change of an edge that already exists.
  show(<RelationEdgeForm edge={links[0]} {...form} />);
  await page.getByLabelText('Note').fill('Share a desk');
  await expect.element(button('Save')).toBeEnabled();
});

test('creates an edge again if another device has deleted it while it was edited', async () => {
  show(<PeopleSection />);
  await person('Idris').click();
  await button('Colleague').first().click();
  await button('Edit link').click();
  await page.getByLabelText('Note').fill('Share a desk');

  const [edge] = (await peopleApi.listProfileRelationEdges()).items;
  // Deletes the edge while its form is open. The first save can then only report this, and the
  // second one creates the edge anew with the typed note.
  await peopleApi.deleteProfileRelationEdge(edge!.edge_id, edge!.etag);
  await button('Save').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await button('Save').click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await expect
    .poll(async () => (await peopleApi.listProfileRelationEdges()).items)
    .toContainEqual(expect.objectContaining({ description: 'Share a desk' }));
});

test('shows an edge from another device when the user returns to the page', async () => {
  show(<PeopleSection />);
  await person('Idris').click();
  // The links must be loaded before the new one is created. Otherwise the first request could
  // already contain it.
  await expect.element(button('Remove link with Mara').first()).toBeVisible();
  const idris = useProfileStore
    .getState()
    .profile!.relations.find(({ person_name }) => person_name === 'Idris')!;
  // Otto is given by name and not by the id of a relation, so he need not be in the list of
  // people.
  await peopleApi.createProfileRelationEdge({
    from_relation_id: idris.relation_id,
    to: { kind: 'person', person_name: 'Otto' },
    roles: [{ type: 'friend' }],
    reciprocal_roles: [],
  });
  // Nothing is clicked from here on: the return of the user alone has to bring the new link.
  comeBackLater();
  await expect.element(button('Remove link with Otto')).toBeVisible();
});

test('merges changes to a person from two devices', async () => {
  show(<PeopleSection />);
  await person('Ruth').click();
  await button('Edit').click();
  await page.getByLabelText('Note').fill('Knows every bird');

  const ruth = useProfileStore
    .getState()
    .profile!.relations.find(({ person_name }) => person_name === 'Ruth')!;
  // The other device adds an alias, while the user has changed only the note.
  await peopleApi.updateProfileRelation(
    ruth.relation_id,
    { ...ruth, aliases: ['Ruthie'] },
    ruth.etag!,
  );
  // Adds somebody else as well, so that the edited person is not the only change since the profile
  // was loaded.
  await peopleApi.createProfileRelation({ person_name: 'Noor', roles: [] });
  await button('Save').click();
  // The refused save brings the new alias into the open form. The second save then stores both
  // changes.
  await expect.element(page.getByLabelText('Other names')).toHaveValue('Ruthie');
  await button('Save').click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await expect
    .poll(() => peopleApi.getProfileRelation(ruth.relation_id))
    .toMatchObject({
      description: 'Knows every bird',
      aliases: ['Ruthie'],
    });
});

test('offers the text of a form that could not be saved after the user has chosen another person', async () => {
  show(<PeopleSection />);
  await person('Ruth').click();
  await button('Edit').click();
  await page.getByLabelText('Note').fill('Sings in a choir');
  // The response waits for the release and then fails, so the user can choose another person
  // during the save.
  await service.script('PUT /profile/relations/*', { held: true, status: 400 });
  await button('Save').click();
  await person('Idris').click();
  // The release must come after the request has reached the service, so the test waits for the PUT
  // first.
  await expect
    .poll(async () => (await service.requests()).map(({ method }) => method))
    .toContain('PUT');
  await service.release();
  await expect.element(page.getByText('What you wrote hasn’t been saved')).toBeInTheDocument();
  await expect.element(page.getByText('Sings in a choir')).toBeInTheDocument();
  // The failure must not bring the form back over the person who is shown now.
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

test('shows no conflict if the user separates aliases in another way', async () => {
  show(<PeopleSection />);
  await person('Ruth').click();
  await button('Edit').click();
  // The names are separated by a full-width comma instead of the usual one.
  await page.getByLabelText('Other names').fill('Ruthie，Ru');
  await button('Save').click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // Finding “Ru” as an alias of its own shows that the text was split. Unsplit, the list would
  // contain “Ruthie，Ru”.
  await expect
    .poll(() => useProfileStore.getState().profile!.relations.flatMap(({ aliases }) => aliases))
    .toContain('Ru');
  // The saved list looks different from the typed text, but this must not pass for a change by
  // another device.
  await expect.element(page.getByText('This was changed elsewhere, too')).not.toBeInTheDocument();
});

test('creates a person again if another device has deleted them while they were edited', async () => {
  const { relation_id, etag } = await peopleApi.createProfileRelation({
    person_name: 'Idun',
    roles: [],
  });
  await useProfileStore.getState().loadProfile({ force: true });
  show(<PeopleSection />);
  await person('Idun').click();
  await button('Edit').click();
  // In contrast to Ruth's form, the optional fields have to be opened here first.
  await button('Other names and a note').click();
  await page.getByLabelText('Note').fill('Plays the oud');
  await peopleApi.deleteProfileRelation(relation_id, etag!);
  await button('Save').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await button('Save').click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await person('Idun').click();
  await expect.element(page.getByText('Plays the oud')).toBeVisible();
});

test('shows no sample people after the last person has been deleted', async () => {
  // Switches to an account without people, as the example is offered there.
  resetSession();
  storeTokens(await service.signIn('new@example.com'));
  await useProfileStore.getState().loadProfile();
  show(<PeopleSection />);
  await button('See an example').click();
  await expect.element(person('Dad')).toBeVisible();

  const { createRelation, deleteRelation } = useProfileStore.getState();
  await createRelation({ person_name: 'Noor', roles: [] });
  await expect.element(person('Noor')).toBeVisible();
  // Noor is the first person in this profile and so the one who is deleted.
  await deleteRelation(useProfileStore.getState().profile!.relations[0]!.relation_id);
  // Waits until the deletion shows on the page. Checked earlier, the absence of the sample people
  // would say nothing about the time after it.
  await expect.element(person('Noor')).not.toBeInTheDocument();
  await expect.element(person('Dad')).not.toBeInTheDocument();
});

test('keeps a person in an edge who has not been loaded yet', async () => {
  const [edge] = (await peopleApi.listProfileRelationEdges()).items;
  const onSubmit = vi.fn<(input: object) => Promise<boolean>>(async () => true);
  const { relations } = useProfileStore.getState().profile!;
  // Keeps only the person at the start of the edge, so the form doesn't know the one at the other
  // end.
  const known = relations.filter(({ relation_id }) => relation_id === edge!.from_relation_id);
  show(
    <RelationEdgeForm
      edge={edge}
      relations={known}
      edges={[edge!]}
      saving={false}
      onCancel={vi.fn<() => void>()}
      onSubmit={onSubmit}
    />,
  );
  await expect.element(page.getByLabelText('Somebody here')).toHaveDisplayValue('Not loaded yet');
  await button('Save').click();
  // The user hasn't touched the unknown person, so the form must hand back the original reference
  // and not the placeholder.
  expect(onSubmit.mock.calls[0]![0]).toMatchObject({ to: edge!.to });
});

test('requires a second person for a new edge, and rejects a duplicate', async () => {
  const [edge] = (await peopleApi.listProfileRelationEdges()).items;
  const { relations } = useProfileStore.getState().profile!;
  const known = edge!.to.kind === 'relation' ? edge!.to.relation_id : '';
  // Expects the id of a loaded relation. The test thus relies on the first edge leading to a
  // relation and not to a bare name.
  const nameOf = (id: string) =>
    relations.find(({ relation_id }) => relation_id === id)!.person_name;
  show(<PeopleSection />);
  await person(nameOf(edge!.from_relation_id)).click();
  await button('Add link').click();
  // No second person has been chosen yet, so there is nothing to link.
  await expect.element(button('Save')).toBeDisabled();
  await page.getByLabelText('Somebody here').selectOptions(nameOf(known));
  // The same two people with the same role make the new edge a duplicate, which blocks the save.
  await page.getByLabelText(/^What .* is to/).selectOptions(edge!.roles[0]!.type);
  await expect.element(page.getByText('already linked this way')).toBeVisible();
  await expect.element(button('Save')).toBeDisabled();
});

test('saves a new edge while the edges are loaded again because a person was added', async () => {
  show(<PeopleSection />);
  await person('Idris').click();
  await button('Add link').click();
  await page.getByText('Somebody else').click();
  await page.getByLabelText('Their name').fill('Orla');
  // Set up before Zoe is added, because adding a person makes the section load the edges again.
  await service.hold('GET /profile/relation-edges');
  await useProfileStore.getState().createRelation({ person_name: 'Zoe', roles: [] });
  // The focus is still in the name field, so Enter submits the form while the edges are being
  // loaded.
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await service.release();
  // The new link must also be there after the held request has ended.
  await expect.element(button('Remove link with Orla')).toBeVisible();
});

test('loads the edges only once after all pages of people', async () => {
  storeTokens(await service.signIn('maud@example.com'));
  await useProfileStore.getState().loadProfile({ force: true });
  show(<PeopleSection />);
  const isRead = () => expect.element(page.getByLabelText('Loading')).not.toBeInTheDocument();
  const asked = async () =>
    (await service.requests()).filter(({ call }) => call === 'GET /profile/relation-edges').length;
  await isRead();
  // Counts the requests that one complete reading of the edges takes.
  const pages = await asked();
  await useProfileStore.getState().loadAllRelations();
  await isRead();
  // Only one more complete reading is allowed. If the edges take 3 requests, the sum is 6; a new
  // reading after each page of people could make it higher.
  expect(await asked()).toBe(2 * pages);
});

test('stops at one person with the Tab key, and moves to the others with the arrow keys', async () => {
  show(<PeopleSection />);
  await expect.element(person('Mara')).toBeVisible();
  const people = [...document.querySelectorAll<HTMLElement>('[data-person]')];
  // One person is a stop for the Tab key, at first the one at the top. The others are reached with
  // the arrow keys.
  expect(people.filter(({ tabIndex }) => tabIndex === 0)).toEqual([people[0]]);
  people[0]!.focus();
  await userEvent.keyboard('{ArrowDown}');
  expect(document.activeElement).toBe(people[1]);
});

test('merges two people and keeps both names', async () => {
  show(<PeopleSection />);
  await person('Mara').click();
  await button('Merge').click();
  await page.getByRole('checkbox', { name: 'Idris' }).click();
  await button('Next').click();
  // The name of the person who is merged away is suggested as another name for Mara, so that it
  // isn't lost.
  await expect.element(page.getByLabelText('Other names')).toHaveValue('Idris');
  // The section has a button of the same name, so the search is limited to the dialog.
  await page.getByRole('dialog').getByRole('button', { name: 'Merge' }).click();
  await expect.poll(names).not.toContain('Idris');
  // Idris has left the store by now, so Mara can be checked without waiting.
  expect(names()).toContain('Mara');
  await expect.element(person('Idris')).not.toBeInTheDocument();
});

test('clears the selection with Escape, and leaves the next Escape to the page', async () => {
  const onKey = vi.fn<() => void>();
  show(
    // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- stands for a page
    <div onKeyDown={onKey}>
      <PeopleSection />
    </div>,
  );
  await person('Ruth').click();
  await expect.element(page.getByRole('heading', { name: 'Ruth' })).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('heading', { name: 'Overview' })).toBeVisible();
  // The section uses up the first Escape. If it passed the key on, the page around it would react
  // as well.
  expect(onKey).not.toHaveBeenCalled();
  // Nothing is selected any more, so this key belongs to the page.
  await userEvent.keyboard('{Escape}');
  expect(onKey).toHaveBeenCalledOnce();
});

test('keeps showing the previous month until the new one has loaded', async () => {
  // The latest sample conversation was yesterday, so the next month has none.
  const yesterday = new Date();
  yesterday.setDate(yesterday.getDate() - 1);
  // The 15th exists in each month. After a day in December, the month index 12 becomes January of
  // the next year.
  const now = new Date(yesterday.getFullYear(), yesterday.getMonth() + 1, 15);
  // Only the date is replaced, so requests and waiting expectations still run in real time.
  vi.useFakeTimers({ toFake: ['Date'], now });
  onTestFinished(() => void vi.useRealTimers());

  show(<CompositionSection />);
  const chart = page.getByRole('img');
  await expect.element(page.getByText('No conversations this month')).toBeVisible();
  await button('Previous month').click();
  await expect.element(chart).toBeVisible();
  // Holds the next request, so that the view can be examined between the two months.
  await service.hold('GET /profile/conversation-composition');
  await button('Next month').click();
  await expect.element(page.getByRole('status')).toHaveAccessibleName(/Loading/);
  // The chart of the previous month stays during the loading, so the section doesn't turn blank at
  // each change.
  await expect.element(chart).toBeVisible();
  await service.release();
  await expect.element(page.getByText('No conversations this month')).toBeVisible();
  await button('Previous month').click();
  await expect.element(chart).toBeVisible();

  // This month has been shown before, but it is requested again, so the failure reaches the view.
  await service.script('GET /profile/conversation-composition', { status: 503 });
  await button('Next month').click();
  await expect.element(button(/Try again/)).toBeVisible();
  await service.hold('GET /profile/conversation-composition');
  await button(/Try again/).click();
  await expect.element(page.getByRole('status').first()).toBeVisible();
  // After an error, the chart of the other month must not come back during the new attempt, as it
  // could be taken for the result.
  await expect.element(chart).not.toBeInTheDocument();
  await service.release();
});

test('loads the insights after an error, with links to their sources', async () => {
  await service.script('GET /profile/recent-insights', { status: 503 });
  show(<ProfileInsightsSection />);
  await button('Retry').click();
  await button(/came up in/)
    .first()
    .click();
  const source = page.getByRole('dialog').getByRole('link').first();
  // Checks only the start of the address, as the id depends on the data.
  await expect.element(source).toHaveAttribute('href', expect.stringContaining('/timeline?id='));
});

test('keeps showing insights and memories while later requests fail', async () => {
  // A made-up memory with a known headline, so that the test can tell when it is shown.
  const day = {
    recallId: 'r',
    scope: 'TEMPORAL_RECALL_SCOPE_LAST_MONTH',
    occurredOn: '2025-03-05',
    headline: 'The ferry was late',
  };
  const recall = { status: 200, body: { recall: { monthly: [day] } } };
  await service.script('GET /profile/temporal-recall', recall);
  show(<ProfileInsightsSection />);
  await expect.element(button(/came up in/).first()).toBeVisible();
  await expect.element(page.getByText('The ferry was late')).toBeVisible();
  // Remembers the whole text after both parts have loaded, so that an added error message would be
  // noticed as well.
  const shown = document.body.textContent;

  const calls = ['GET /profile/recent-insights', 'GET /profile/temporal-recall'];
  // Several failures for each call, since every poll below can start another request.
  await Promise.all(calls.map((call) => service.script(call, { status: 400 }, 9)));
  // Sends a focus event at each poll and returns the smaller number of requests. With 5 for one
  // call and 3 for the other, the result is 3, so both calls have got that far.
  const fewestRequests = async () => {
    window.dispatchEvent(new Event('focus'));
    const requests = await service.requests();
    return Math.min(...calls.map((each) => requests.filter(({ call }) => call === each).length));
  };
  // The third request begins only after the second has failed.
  await expect.poll(fewestRequests).toBeGreaterThan(2);
  // By now at least one later request of each kind has failed, and the text must still be the
  // same.
  expect(document.body.textContent).toBe(shown);
});
