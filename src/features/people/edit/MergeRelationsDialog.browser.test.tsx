import { useState } from 'react';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { draw } from '#base/testing/draw.ts';
import { service } from '#base/testing/service.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { peopleApi } from '#records/people/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { MergeRelationsDialog } from './MergeRelationsDialog.tsx';

const button = (name: string) => page.getByRole('button', { name });

function Merging({ id }: { id: string }) {
  const { relations } = useProfileStore((state) => state.profile!);
  const [open, setOpen] = useState(true);
  return (
    <MergeRelationsDialog
      target={open ? relations.find(({ relation_id }) => relation_id === id) : undefined}
      relations={relations}
      onClose={() => setOpen(false)}
    />
  );
}

test('the list of people comes back when those who were chosen are gone, and not after a merge', async () => {
  storeTokens(await service.signIn());
  await useProfileStore.getState().loadProfile({ force: true });
  const [target, gone, other] = useProfileStore.getState().profile!.relations;
  draw(
    <ToastProvider>
      <Merging id={target!.relation_id} />
    </ToastProvider>,
  );
  const choose = async ({ person_name }: { person_name: string }) => {
    await page.getByRole('checkbox', { name: person_name }).click();
    await button('Next').click();
  };
  await choose(gone!);
  await peopleApi.deleteProfileRelation(gone!.relation_id, gone!.etag!);
  await button('Merge').click();
  await choose(other!);

  let cameBack = false;
  const watch = new MutationObserver(() => {
    cameBack ||= document.querySelector('[role=dialog] [type=checkbox]') !== null;
  });
  await expect.element(button('Merge')).toBeVisible();
  watch.observe(document.body, { childList: true, subtree: true });
  await button('Merge').click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  watch.disconnect();
  expect(cameBack).toBe(false);
});
