/*
 * Checks in a browser how suggested voices and people are reviewed, edited and accepted. Some
 * tests hand suggestions straight to `SuggestionList` with mocked callbacks and look at the
 * arguments or the texts on screen. Others draw the whole page, which takes its lists from the
 * shared personalization store and the test service. Tests that use the service sign in before
 * they render, and two of them read the people back from it to see what was really saved.
 */
import { service } from '#base/testing/service.ts';
import { MemoryRouter } from 'react-router';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { peopleApi } from '#models/people/api.ts';
import '#ui/styles/styles.css';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { emptyView } from '#transport/calls/pagedList.ts';
import { usePersonalizationStore } from '../store/personalizationStore.ts';
import { suggestionViewKey } from '../store/suggestionViews.ts';
import type { Suggestion } from './suggestion.ts';
import { SuggestionList } from './SuggestionList.tsx';
import SuggestionsPage from './SuggestionsPage.tsx';
import { testSuggestion } from './testSuggestion.ts';

/**
 * The name is empty and the speaker is unspecified, so the test has to supply both. The relation
 * is what the checkbox offers to link.
 */
const voice = testSuggestion({
  kind: 'voiceprint',
  action: 'create',
  voiceprint: {
    suggested_display_name: '',
    speaker_subject: 'unspecified',
    suggested_relation_id: 'r1',
    suggested_relation_name: 'Agnes Bell',
    occurrences: [
      {
        moment_id: 4,
        speaker_id: 'speaker-2',
        speaking_ms: 9000,
        segment_count: 2,
        sample_text: 'With a ladder.',
      },
    ],
  },
});

// Saves the same voice twice, first as somebody else and then as the user, and compares the
// override that is passed on each time.
test("saves a suggested voice only with a name, and links it to a person only if it is not the user's own", async () => {
  const onAccept = vi.fn().mockResolvedValue(true);
  renderElement(
    <MemoryRouter>
      <SuggestionList items={[voice]} busyIds={[]} onAccept={onAccept} onDismiss={vi.fn()} />
    </MemoryRouter>,
  );
  const open = () => page.getByRole('button', { name: 'Name this voice' }).click();
  const save = page.getByRole('button', { name: 'Save voice' });
  const link = page.getByRole('checkbox', { name: 'This is Agnes Bell from your people' });
  // Reads the second argument of the latest `onAccept` call, so it has to be called after the save
  // that it checks.
  const accepted = () => onAccept.mock.lastCall?.[1].voiceprint_override;

  await open();
  await page.getByRole('textbox').fill('  ');
  await page.getByRole('tab', { name: 'Someone else' }).click();
  // A speaker has been chosen by now, so the name of two spaces is what keeps the button disabled.
  await expect.element(save).toBeDisabled();
  await page.getByRole('textbox').fill(' Agnes ');
  await expect.element(link).toBeChecked();
  await save.click();
  // The spaces around the entered name are gone, and the link to the person is kept.
  expect(accepted()).toEqual({
    suggested_display_name: 'Agnes',
    speaker_subject: 'other',
    suggested_relation_id: 'r1',
    suggested_relation_name: 'Agnes Bell',
  });

  // Waits until the first form has closed, so that the next steps can't act on its fields. The
  // voice can be opened again because `items` still contains it.
  await expect.element(save).not.toBeInTheDocument();
  await open();
  await page.getByRole('textbox').fill('Sam');
  await page.getByRole('tab', { name: 'Me', exact: true }).click();
  // Choosing the user's own voice must both lock the checkbox and clear it, although it was
  // checked by default for another speaker.
  await expect.element(link).toBeDisabled();
  await expect.element(link).not.toBeChecked();
  await save.click();
  // The relation fields must be gone here. `toEqual` treats a key with the value undefined like a
  // missing one.
  expect(accepted()).toEqual({ suggested_display_name: 'Sam', speaker_subject: 'self' });
});

test('accepts the latest version of a suggested person, with the name that the user has entered', async () => {
  const onAccept = vi.fn().mockResolvedValue(true);
  const person = testSuggestion({
    kind: 'profile_relation',
    action: 'create',
    relation: { person_name: 'Brunno', aliases: [], roles: [], reciprocal_roles: [] },
  });
  // The second call has to update the list that is already on the page, because the test expects
  // the open form and its text to survive.
  const show = (items: Suggestion[]) =>
    renderElement(
      <MemoryRouter>
        <SuggestionList items={items} busyIds={[]} onAccept={onAccept} onDismiss={vi.fn()} />
      </MemoryRouter>,
    );
  show([person]);
  await page.getByRole('button', { name: 'Review and add' }).click();
  await page.getByRole('textbox', { name: 'Name' }).fill('Bruno');
  // A new mention of the person changes the suggestion while the form is open.
  show([{ ...person, etag: '2' }]);
  await page.getByRole('button', { name: 'Add person' }).click();
  // Both halves matter: `etag` 2 comes from the newer suggestion, while `Bruno` comes from the
  // form and must not be reset to the suggested `Brunno`.
  expect(onAccept).toHaveBeenLastCalledWith(
    expect.objectContaining({ etag: '2' }),
    expect.objectContaining({
      relation_override: expect.objectContaining({ person_name: 'Bruno' }),
    }),
  );
});

/**
 * Draws the page with the providers around it. Sign in first, and script a response for the first
 * load before calling this.
 */
const drawPage = () =>
  renderElement(
    <MemoryRouter>
      <ToastProvider>
        <SuggestionsPage />
      </ToastProvider>
    </MemoryRouter>,
  );

test('shows an error if the list cannot be loaded, even if a suggestion arrived before the first page', async () => {
  storeTokens(await service.signIn());
  const kind = 'profile_relation';
  // Only `ids` differs from `emptyView`: the list has an entry, but isn't marked as loaded. An
  // entry alone must not hide the failure of the first page.
  usePersonalizationStore.setState({
    suggestions: { suggestion: testSuggestion({ kind }) },
    suggestionViews: { [suggestionViewKey(kind)]: { ...emptyView, ids: ['suggestion'] } },
  });
  // Has to be set before the page is drawn, because drawing it requests the list.
  await service.script('GET /suggestions', { status: 400 });
  drawPage();
  await expect.element(page.getByText(/Couldn’t load/)).toBeVisible();
});

test('names the person with whom a name would be merged, and warns of a second person with the same name', async () => {
  storeTokens(await service.signIn());
  // Takes a person that the service already has, so that one suggestion can point to their id and
  // the other can repeat their name. The test needs at least one such person.
  const [known] = (await peopleApi.listProfileRelations()).items;
  const { person_name, relation_id } = known!;
  const relation = { aliases: [], roles: [], reciprocal_roles: [] };
  const kind = 'profile_relation';
  // The first suggestion is called `Bo`, so the expected merge text can't come from the suggestion
  // itself; it needs the name of the person with `target_resource_id`. It also gets its own id, to
  // differ from the second one.
  const items = [
    testSuggestion({
      suggestion_id: 'merge',
      kind,
      action: 'merge_into_resource',
      target_resource_id: relation_id,
      relation: { ...relation, person_name: 'Bo' },
    }),
    testSuggestion({ kind, action: 'create', relation: { ...relation, person_name } }),
  ];
  renderElement(
    <MemoryRouter>
      <SuggestionList items={items} busyIds={[]} compact onAccept={vi.fn()} onDismiss={vi.fn()} />
    </MemoryRouter>,
  );
  await expect.element(page.getByText(`Merges into ${person_name}`)).toBeVisible();
  await page.getByRole('button', { name: 'Review and add' }).click();
  // The sheet compares the name with the people in the profile, which it loads when it opens, so
  // the warning may take a moment to appear.
  await expect
    .element(page.getByText(`There is already somebody called ${person_name}`))
    .toBeVisible();
});

/** Removes all suggested people from the list, as if another device had decided about them. */
function decideElsewhere(): void {
  // Empties only the list and leaves the records in `suggestions`. The list must already exist in
  // the store, so call this after the page has shown it.
  usePersonalizationStore.setState(({ suggestionViews }) => {
    const key = suggestionViewKey('profile_relation');
    return {
      suggestionViews: { ...suggestionViews, [key]: { ...suggestionViews[key]!, ids: [] } },
    };
  });
}

test('keeps the form of a suggested person open after another device has dismissed the last suggestion, and adds the person', async () => {
  storeTokens(await service.signIn());
  drawPage();
  await page.getByRole('button', { name: 'Review and add' }).first().click();
  const name = page.getByRole('textbox', { name: 'Name' });
  await name.fill('Agnes Bell');
  decideElsewhere();
  // Makes sure that the page has reacted to the empty list before the form is checked and
  // submitted.
  await expect.element(page.getByText('No suggestions right now')).toBeInTheDocument();
  await expect.element(name).toHaveValue('Agnes Bell');
  await page.getByRole('button', { name: 'Add person' }).click();
  // The form closes only after a successful save, so the people are read after the new one has
  // been stored.
  await expect.element(name).not.toBeInTheDocument();
  const people = (await peopleApi.listProfileRelations()).items;
  expect(people.map(({ person_name }) => person_name)).toContain('Agnes Bell');
});

test('adds a person only once if the response is lost, and closes the form', async () => {
  resetSession();
  storeTokens(await service.signIn());
  drawPage();
  await page.getByRole('button', { name: 'Review and add' }).first().click();
  // Without events, the page has to find out from its own requests what became of the suggestion.
  usePersonalizationStore.getState().stopSuggestionEvents();
  const field = page.getByRole('textbox', { name: 'Name' });
  await field.fill('Berta Lund');
  // The service handles the request, but its answer gets lost, so the person may exist although
  // the form sees a failure.
  await service.script('POST /suggestions:accept', { drop: 'answer' }, 99);
  const add = page.getByRole('button', { name: 'Add person' });
  await add.click();
  // Waits for the first attempt to end in an error before the form is submitted again.
  await expect.element(page.getByRole('alert')).toBeVisible();
  await service.reset();
  // Sends the same data again. If accepting fails because the suggestion is gone, the sheet looks
  // for an identical person among the latest people and counts that as success.
  await add.click();
  await expect.element(field).not.toBeInTheDocument();
  const people = (await peopleApi.listProfileRelations()).items;
  // Counts the matches instead of looking for one, because a second attempt that added the person
  // again would give 2.
  expect(people.filter(({ person_name }) => person_name === 'Berta Lund')).toHaveLength(1);
});
