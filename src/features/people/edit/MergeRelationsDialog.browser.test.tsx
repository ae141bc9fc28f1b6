/*
 * Runs the merge dialog in a real browser page against a test service. Each test signs in, loads
 * the profile into the shared store and renders `Merging`, which stands in for the parent that
 * decides who is being merged. Deletions go through the API instead of the store, to imitate a
 * change made elsewhere while the dialog is open.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { peopleApi } from '#models/people/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { MergeRelationsDialog } from './MergeRelationsDialog.tsx';

const button = (name: string) => page.getByRole('button', { name });

/**
 * Needs a loaded profile, because it reads `profile` without a check. The target is looked up
 * again on each render, so a person who leaves the store leaves the dialog open without a target.
 */
function Merging({ id, nextId }: { id: string; nextId?: string }) {
  const { relations } = useProfileStore((state) => state.profile!);
  const [openId, setOpenId] = useState<string | undefined>(id);
  return (
    <>
      <button type="button" onClick={() => setOpenId(nextId)}>
        Another
      </button>
      <MergeRelationsDialog
        open={openId !== undefined}
        target={relations.find(({ relation_id }) => relation_id === openId)}
        relations={relations}
        onClose={() => setOpenId(undefined)}
      />
    </>
  );
}

test('returns to the selection if the chosen people have been deleted, but not after a merge', async () => {
  storeTokens(await service.signIn());
  await useProfileStore.getState().loadProfile({ force: true });
  const [target, gone, other] = useProfileStore.getState().profile!.relations;
  renderElement(
    <ToastProvider>
      <Merging id={target!.relation_id} />
    </ToastProvider>,
  );
  // The second call in this test also proves the return to the selection, since the checkboxes
  // exist only in that step.
  const choose = async ({ person_name }: { person_name: string }) => {
    await page.getByRole('checkbox', { name: person_name }).click();
    await button('Next').click();
  };
  await choose(gone!);
  await peopleApi.deleteProfileRelation(gone!.relation_id, gone!.etag!);
  // The only chosen person no longer exists, so this merge fails and no source remains. The dialog
  // keeps the id of `gone`, but the next merge sends only `other`.
  await button('Merge').click();
  await choose(other!);

  let cameBack = false;
  // A short flash of the selection could slip past an ordinary assertion, so the observer checks
  // after each batch of DOM changes and `||=` keeps the first sighting.
  const watch = new MutationObserver(() => {
    cameBack ||= document.querySelector('[role=dialog] [type=checkbox]') !== null;
  });
  // Watching may start only once the selection has made way for the form, or its checkboxes would
  // count as a return.
  await expect.element(button('Merge')).toBeVisible();
  watch.observe(document.body, { childList: true, subtree: true });
  await button('Merge').click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  watch.disconnect();
  expect(cameBack).toBe(false);
});

test('keeps a typed name after a step back, offers it if the target has been deleted, and begins the next merge afresh', async () => {
  storeTokens(await service.signIn());
  await useProfileStore.getState().loadProfile({ force: true });
  const [target, other] = useProfileStore.getState().profile!.relations;
  renderElement(
    <ToastProvider>
      <Merging id={target!.relation_id} nextId={other!.relation_id} />
    </ToastProvider>,
  );
  await page.getByRole('checkbox', { name: other!.person_name }).click();
  await button('Next').click();
  const name = page.getByRole('textbox', { name: 'Name', exact: true });
  await name.fill('Zed the Great');
  await button('Back').click();
  await button('Next').click();
  await expect.element(name).toHaveValue('Zed the Great');
  await peopleApi.deleteProfileRelation(target!.relation_id, target!.etag!);
  await button('Merge').click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // The dialog is gone by now, so the typed name must be shown outside of it.
  await expect.element(page.getByText('Zed the Great')).toBeVisible();

  // A different target id resets the merge, so nobody is selected and Next is disabled.
  await button('Another').click();
  await expect.element(button('Next')).toBeDisabled();
});

test('finds people who are still being loaded', async () => {
  storeTokens(await service.signIn('maud@example.com'));
  const { loadProfile, loadAllRelations } = useProfileStore.getState();
  await loadProfile({ force: true });
  const [target] = useProfileStore.getState().profile!.relations;
  renderElement(
    <ToastProvider>
      <Merging id={target!.relation_id} />
    </ToastProvider>,
  );
  await service.script('GET /profile/relations', { held: true });
  // Not awaited here, because the held reply arrives only after `release`.
  const loading = loadAllRelations();
  // The search field exists only with more than eight people besides the target, so the first page
  // must already hold at least ten.
  await page.getByRole('searchbox').fill('Zoltan Dubois');
  await expect.element(page.getByText('Loading…')).toBeVisible();
  await service.release();
  await loading;
  await expect.element(page.getByRole('checkbox', { name: 'Zoltan Dubois' })).toBeVisible();
});
